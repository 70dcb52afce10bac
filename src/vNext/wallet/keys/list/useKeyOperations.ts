import { useMemo } from 'react'
import type { ApiKey, ApiKeyWithSecret } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { useToast } from '../../../shell/kit/ui'
import { createKeyBackend } from './keyBackend'
import type { ShownKeys } from './shownKeys'

/** Does its work whatever the user does meanwhile; what it answers is for the page, if that is still there. */
type Job = () => Promise<() => void>

interface KeyOperationsOptions {
  readonly shown: ShownKeys
  /** An operation has succeeded that a dialog asked about. */
  readonly onSettled: () => void
  readonly onRotated: (key: ApiKeyWithSecret) => void
}

export interface KeyOperations {
  readonly busy: boolean
  readonly enable: (key: ApiKey) => void
  readonly rotate: (key: ApiKey) => void
  readonly disable: (key: ApiKey) => void
  readonly disableAll: () => void
  readonly remove: (key: ApiKey) => void
  readonly disableMany: (keyIds: ReadonlySet<string>) => void
  readonly removeMany: (keyIds: ReadonlySet<string>) => void
}

/** Everything that changes keys, one at a time. */
export function useKeyOperations({ shown, onSettled, onRotated }: KeyOperationsOptions): KeyOperations {
  const { t } = useI18n()
  const toast = useToast()
  const { apiKeys } = useApi()
  const backend = useMemo(() => createKeyBackend(apiKeys, shown), [apiKeys, shown])
  const job = useAction({ send: (job: Job) => job(), onDone: finish => finish() })

  const settle = (message: string) => () => {
    onSettled()
    toast(message)
  }
  /** One after the other; a failure stops none of the rest. */
  const runMany =
    (
      keyIds: ReadonlySet<string>,
      change: (key: ApiKey) => Promise<'done' | 'skipped'>,
      tell: (counts: { n: number; m: number }) => string,
    ): Job =>
    async () => {
      const counts = { n: 0, m: 0 }
      for (const key of (shown.read() ?? []).filter(({ id }) => keyIds.has(id))) {
        try {
          if ((await change(key)) === 'done') counts.n += 1
        } catch {
          // Counted, and told at the end.
          counts.m += 1
        }
      }
      return settle(tell(counts))
    }

  return {
    busy: job.busy,
    enable: key =>
      job.run(async () => {
        await backend.enable(key)
        return () => toast(t('已重新启用'))
      }),
    rotate: key =>
      job.run(async () => {
        const rotated = await backend.rotate(key)
        return () => {
          onSettled()
          onRotated(rotated)
        }
      }),
    disable: key =>
      job.run(async () => {
        await backend.disable(key)
        return settle(t('acc.keyDisabledToast'))
      }),
    disableAll: () =>
      job.run(async () => {
        const n = await backend.disableAll()
        return settle(t('已停用 {n} 把 Key', { n }))
      }),
    remove: key =>
      job.run(async () => {
        await backend.remove(key)
        return settle(t('已删除'))
      }),
    disableMany: keyIds =>
      job.run(
        runMany(
          keyIds,
          async key => {
            if (key.status === 'disabled') return 'skipped'
            await backend.disable(key)
            return 'done'
          },
          counts => t(counts.m > 0 ? '已停用 {n} 把（{m} 把失败）' : '已停用 {n} 把 Key', counts),
        ),
      ),
    removeMany: keyIds =>
      job.run(
        runMany(
          keyIds,
          async key => {
            await backend.remove(key)
            return 'done'
          },
          counts => t(counts.m > 0 ? '已删除 {n} 把（{m} 把失败）' : '已删除 {n} 把 Key', counts),
        ),
      ),
  }
}
