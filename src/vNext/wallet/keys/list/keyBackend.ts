import type { ApiKeysApi } from '../../../core/api/QichuanApi'
import type { ApiKey, ApiKeyWithSecret } from '../../../core/api/types'
import { type ActionKeys, createActionKeys } from '../../../shell/kit/data/actionKeys'
import { doneIfGone } from '../../../shell/kit/data/doneIfGone'
import { expirySummary } from '../keySummaries'
import type { ShownKeys } from './shownKeys'

/**
 * Changes of keys, each told to the list as soon as the backend has made it. One that went without an answer can be
 * asked for again: it is carried out once.
 */
export interface KeyBackend {
  readonly enable: (key: ApiKey) => Promise<void>
  readonly rotate: (key: ApiKey) => Promise<ApiKeyWithSecret>
  readonly disable: (key: ApiKey) => Promise<void>
  /** Answers how many were disabled. */
  readonly disableAll: () => Promise<number>
  readonly remove: (key: ApiKey) => Promise<void>
}

/** The list holds no secrets: it outlives the moment in which one may be seen. */
export const withoutSecret = ({ secret: _, ...key }: ApiKeyWithSecret): ApiKey => key

const ONLY_TARGET = ''

export function createKeyBackend(apiKeys: ApiKeysApi, shown: ShownKeys): KeyBackend {
  const enabling = createActionKeys('key-enable', 'answer')
  const disabling = createActionKeys('key-disable', 'answer')
  const disablingAll = createActionKeys('key-disable-all', 'answer')
  const removing = createActionKeys('key-delete', 'answer')
  // One rotation at a time: it stays the same one until it has succeeded or another secret is rotated.
  const rotating = createActionKeys('key-rotate', 'unchanged')

  async function once<Result>(
    keys: ActionKeys,
    target: string,
    send: (idempotencyKey: string) => Promise<Result>,
    input?: unknown,
  ): Promise<Result> {
    // This may undo a change that went without an answer: asked for again, that one must be carried out anew.
    for (const others of [enabling, disabling, disablingAll]) if (others !== keys) others.forget()
    try {
      const result = await send(keys.keyFor(target, input))
      keys.succeeded(target)
      return result
    } catch (error) {
      keys.failed(target, error)
      throw error
    }
  }

  const listed = (key: ApiKey) => shown.read()?.find(({ id }) => id === key.id)
  // The next list tells what became of an unanswered change, and another change may undo it. Whoever asks for it
  // after that means another one.
  const untilNextNews = (target = ONLY_TARGET) => `${target} ${shown.revision()}`

  async function disable(key: ApiKey): Promise<void> {
    if (listed(key)?.status === 'disabled') return
    await once(disabling, untilNextNews(key.id), idempotencyKey => apiKeys.disable(key.id, idempotencyKey))
    shown.put({ ...key, ...listed(key), status: 'disabled' })
  }

  return {
    disable,

    enable: async key => {
      // Some backends answer without a record.
      const enabled: ApiKey | undefined = await once(enabling, untilNextNews(key.id), idempotencyKey =>
        apiKeys.enable(key.id, idempotencyKey),
      )
      const isExpired = expirySummary(key.expiresAt).kind === 'expired'
      shown.put(enabled ?? { ...key, ...listed(key), status: isExpired ? 'expired' : 'active' })
    },

    rotate: async key => {
      const { id, prefix, suffix } = key
      const send = (idempotencyKey: string) => apiKeys.rotate(id, idempotencyKey)
      const rotated = await once(rotating, ONLY_TARGET, send, [id, prefix, suffix])
      shown.put(withoutSecret(rotated))
      return rotated
    },

    disableAll: async () => {
      const { disabled } = await once(disablingAll, untilNextNews(), apiKeys.disableAll)
      for (const key of shown.read() ?? []) {
        if (key.status === 'active') shown.put({ ...key, status: 'disabled' })
      }
      return disabled
    },

    remove: async key => {
      if (!listed(key)) return
      await once(removing, untilNextNews(key.id), async idempotencyKey => {
        // The backend refuses to delete what is still in use.
        if (listed(key)?.status === 'active') await disable(key)
        await apiKeys.remove(key.id, idempotencyKey)
      }).catch(doneIfGone)
      shown.remove(key.id)
    },
  }
}
