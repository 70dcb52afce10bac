import type { ApiKeysApi } from '../../../core/api/QichuanApi'
import type { ApiKey, ApiKeyWithSecret } from '../../../core/api/types'
import { type ActionKeys, createActionKeys } from '../../../shell/kit/data/actionKeys'
import { expirySummary } from '../keySummaries'
import type { ShownKeys } from './shownKeys'

/** Changes of keys, each told to the list as soon as the backend has made it. */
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
  // One rotation at a time: it stays the same one until it has succeeded or another key is rotated.
  const rotating = createActionKeys('key-rotate', 'unchanged')

  async function once<Result>(
    keys: ActionKeys,
    target: string,
    send: (idempotencyKey: string) => Promise<Result>,
    input: unknown = target,
  ): Promise<Result> {
    try {
      const result = await send(keys.keyFor(target, input))
      keys.succeeded(target)
      return result
    } catch (error) {
      keys.failed(target, error)
      throw error
    }
  }

  const newest = (key: ApiKey) => shown.read()?.find(({ id }) => id === key.id) ?? key

  async function disable(key: ApiKey): Promise<void> {
    await once(disabling, key.id, idempotencyKey => apiKeys.disable(key.id, idempotencyKey))
    shown.put({ ...newest(key), status: 'disabled' })
  }

  return {
    disable,

    enable: async key => {
      // Some backends answer without a record.
      const enabled: ApiKey | undefined = await once(enabling, key.id, idempotencyKey =>
        apiKeys.enable(key.id, idempotencyKey),
      )
      const isExpired = expirySummary(key.expiresAt).kind === 'expired'
      shown.put(enabled ?? { ...newest(key), status: isExpired ? 'expired' : 'active' })
    },

    rotate: async key => {
      const rotated = await once(
        rotating,
        ONLY_TARGET,
        idempotencyKey => apiKeys.rotate(key.id, idempotencyKey),
        key.id,
      )
      shown.put(withoutSecret(rotated))
      return rotated
    },

    disableAll: async () => {
      const { disabled } = await once(disablingAll, ONLY_TARGET, apiKeys.disableAll)
      for (const key of shown.read() ?? []) {
        if (key.status === 'active') shown.put({ ...key, status: 'disabled' })
      }
      return disabled
    },

    // The backend refuses to delete what is still in use.
    remove: key =>
      once(removing, key.id, async idempotencyKey => {
        if (newest(key).status === 'active') await disable(key)
        await apiKeys.remove(key.id, idempotencyKey)
        shown.remove(key.id)
      }),
  }
}
