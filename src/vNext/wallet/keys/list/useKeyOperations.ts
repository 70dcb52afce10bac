import { useMemo } from 'react'
import type { ApiKey, ApiKeyWithSecret } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { type ApiError, toApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { isInDoubt } from '../../../shell/kit/data/doubt'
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
  /** The list shows what is no longer so: another tab has changed or removed the key. */
  readonly onOutdated: () => void
}

/** A key that is gone, or in another state. */
const OUTDATED: readonly unknown[] = [404, 409]

export interface KeyOperations {
  readonly busy: boolean
  readonly enable: (key: ApiKey) => void
  readonly rotate: (key: ApiKey) => void
  readonly disable: (key: ApiKey) => void
  readonly disableAll: () => void
  readonly remove: (key: ApiKey) => void
  readonly disableMany: (keys: readonly ApiKey[]) => void
  readonly removeMany: (keys: readonly ApiKey[]) => void
}

/** Everything that changes keys, one at a time. */
export function useKeyOperations(options: KeyOperationsOptions): KeyOperations {
  const { shown, onSettled, onRotated, onOutdated } = options
  const { t } = useI18n()
  const toast = useToast()
  const { apiKeys } = useApi()
  const backend = useMemo(() => createKeyBackend(apiKeys, shown), [apiKeys, shown])
  const job = useAction({
    send: (job: Job) => job(),
    onDone: finish => finish(),
    onFail: ({ status }) => {
      if (OUTDATED.includes(status)) onOutdated()
      return false
    },
    isRepeatable: true,
  })

  const settle = (message: string) => () => {
    onSettled()
    toast(message)
  }
  /**
   * One after the other; a failure stops none of the rest. While one has had no answer nobody can count: the
   * dialog stays, and another press finishes what is left.
   */
  const runMany =
    (
      keys: readonly ApiKey[],
      change: (key: ApiKey) => Promise<void>,
      tell: (counts: { n: number; m: number }) => string,
    ): Job =>
    async () => {
      const failures: ApiError[] = []
      for (const key of keys) await change(key).catch(error => failures.push(toApiError(error)))
      const unanswered = failures.find(isInDoubt)
      if (unanswered) throw unanswered
      return settle(tell({ n: keys.length - failures.length, m: failures.length }))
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
        // None are left when an earlier attempt has disabled them and only its answer was lost.
        return settle(n > 0 ? t('已停用 {n} 把 Key', { n }) : t('acc.keyDisabledToast'))
      }),
    remove: key =>
      job.run(async () => {
        await backend.remove(key)
        return settle(t('已删除'))
      }),
    disableMany: keys =>
      job.run(
        runMany(
          keys.filter(({ status }) => status !== 'disabled'),
          backend.disable,
          counts => t(counts.m > 0 ? '已停用 {n} 把（{m} 把失败）' : '已停用 {n} 把 Key', counts),
        ),
      ),
    removeMany: keys =>
      job.run(
        runMany(keys, backend.remove, counts =>
          t(counts.m > 0 ? '已删除 {n} 把（{m} 把失败）' : '已删除 {n} 把 Key', counts),
        ),
      ),
  }
}
