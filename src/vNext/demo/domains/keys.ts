/*
 * Builds the part of the mock API that manages developer keys, reports usage and serves the
 * leaderboard, all on the shared demo state. A key's record lives in state.apiKeys, while its full
 * secret lives apart in state.keySecrets, so that lists can show keys without their secrets.
 * Changes pass through write or writeOnce and make their checks before touching the state, so a
 * refusal leaves it as it was. Answers that carry a key go through withKeyGroup, which adds the
 * view of its group to the stored record.
 */
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ApiKey, ApiKeyInput, ApiKeyWithSecret } from '../../core/api/types'
import { API_ERROR_CODES } from '../../core/errors'
import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'
import { notFoundError, refusal } from '../engine/errors'
import { randomCode, randomUuid } from '../engine/ids'
import { checkAllowedIps, checkKeyGroup } from '../shared/checks'
import { patched } from '../shared/patches'
import { withKeyGroup } from '../shared/views'
import { API_KEY_PREFIX } from '../state/seeds/keys'
import { DEMO_LEADERBOARD_MODELS, LEADERBOARD_SEED_TIME } from './developers/leaderboard'
import { countActiveKeys, usageOperations } from './developers/usage'

const MAX_ACTIVE_KEYS = 20
const MAX_KEY_BATCH = 20

/**
 * The visible prefix and suffix are the real ends of the secret, so a user can match a listed key
 * to the text they hold. The 24 characters asked for in between are not part of the key's record.
 */
function newSecret() {
  const prefix = API_KEY_PREFIX + randomCode(4)
  const suffix = randomCode(4)
  return { prefix, suffix, secret: prefix + randomCode(24) + suffix }
}

/** Developer keys, what was used, and the leaderboard of models. */
export function createKeysDomain(context: DemoContext) {
  const { state, clock, nowText, read, write, writeOnce } = context

  const findKey = (keyId: string) => state.apiKeys.find(({ id }) => id === keyId)

  function existingKey(keyId: string): ApiKey {
    const apiKey = findKey(keyId)
    if (!apiKey) throw notFoundError('API Key')
    return apiKey
  }

  // Replaces the record with the same id and answers with its view. An unknown id would change
  // nothing without an error, so callers look the key up first.
  function store(changed: ApiKey): ApiKey {
    state.apiKeys = state.apiKeys.map(apiKey => (apiKey.id === changed.id ? changed : apiKey))
    return withKeyGroup(state, changed)
  }

  // An expiry equal to the current moment already counts as expired, and null means no expiry. The
  // switch is not considered here, so callers handle 'disabled' themselves.
  const liveStatus = ({ expiresAt }: ApiKey) =>
    expiresAt !== null && Date.parse(expiresAt) <= clock.now() ? 'expired' : 'active'

  /** The group that the new key is bound to. */
  function checkInput({ allowedIps, modelGroupId }: ApiKeyInput) {
    // Addresses go before the group: the tests expect the address error when both are bad.
    checkAllowedIps(allowedIps)
    return checkKeyGroup(state, modelGroupId)
  }

  function createKey(input: ApiKeyInput, name: string, modelGroupId: string | null): ApiKeyWithSecret {
    const { prefix, suffix, secret } = newSecret()
    // The lists are copied so that later changes to the caller's input cannot reach the stored
    // key. An rpmLimit left out or null becomes 60.
    const apiKey: ApiKey = {
      id: randomUuid(),
      name,
      prefix,
      suffix,
      status: 'active',
      totalLimitMicrounits: input.totalLimitMicrounits ?? null,
      dailyLimitMicrounits: input.dailyLimitMicrounits ?? null,
      spentMicrounits: 0,
      todaySpentMicrounits: 0,
      requestCount: 0,
      allowedModels: [...(input.allowedModels ?? [])],
      rpmLimit: input.rpmLimit ?? 60,
      modelGroupId,
      modelGroup: null,
      allowedIps: [...(input.allowedIps ?? [])],
      expiresAt: input.expiresAt ?? null,
      createdAt: nowText(),
      lastUsedAt: null,
    }
    // New keys go to the front, which is what makes the list newest first.
    state.apiKeys = [apiKey, ...state.apiKeys]
    state.keySecrets.set(apiKey.id, secret)
    return { ...withKeyGroup(state, apiKey), secret }
  }

  return {
    apiKeys: {
      list: () => read(() => state.apiKeys.map(apiKey => withKeyGroup(state, apiKey)), { emptyValue: [] }),

      create: (input, key) =>
        writeOnce('api-key-create', key, input, () => createKey(input, input.name, checkInput(input))),

      createBatch: (input, key) =>
        writeOnce('api-key.create-batch', key, input, () => {
          const { count, name } = input
          // The count is judged before the addresses and the group; 2.5 fails as a fraction even
          // though it lies within the range.
          if (!Number.isInteger(count) || count < 1 || count > MAX_KEY_BATCH) {
            throw refusal(400, 'INVALID_API_KEY_BATCH_COUNT', `批量数量需为 1–${MAX_KEY_BATCH} 的整数`)
          }
          const active = countActiveKeys(state)
          // With 4 active keys, a batch of 17 would make 21 and is refused with 16 as the
          // remaining room. Math.max keeps that number from going negative when more than 20 are
          // active.
          if (active + count > MAX_ACTIVE_KEYS) {
            throw refusal(
              400,
              'API_KEY_COUNT_LIMIT',
              `活跃 Key 总数上限 ${MAX_ACTIVE_KEYS} 把：当前已有 ${active} 把，` +
                `本次最多还能再建 ${Math.max(0, MAX_ACTIVE_KEYS - active)} 把`,
            )
          }
          // Checked once before the first key is made, so a bad address or group cannot leave half
          // a batch behind.
          const modelGroupId = checkInput(input)
          return {
            items: Array.from({ length: count }, (_, index) =>
              createKey(input, count > 1 ? `${name}-${index + 1}` : name, modelGroupId),
            ),
          }
        }),

      reveal: keyId =>
        read(() => {
          const { id, name, prefix, suffix } = existingKey(keyId)
          const secret = state.keySecrets.get(id)
          // A key can exist without a stored secret, as the seeded development key does; that
          // differs from an unknown key, which existingKey has already refused.
          if (secret === undefined) {
            throw refusal(404, 'SECRET_NOT_RECOVERABLE', '这把 Key 创建较早，服务端没有保存可显示的密钥')
          }
          return { id, name, prefix, suffix, secret }
        }),

      update: (keyId, patch) =>
        write(() => {
          const apiKey = existingKey(keyId)
          checkAllowedIps(patch.allowedIps)
          const name = patch.name?.trim()
          // A name left out is undefined and passes; one made of spaces trims to nothing and is
          // refused.
          if (name === '') throw refusal(400, 'INVALID_API_KEY_NAME', '密钥名称不能为空')
          checkKeyGroup(state, patch.modelGroupId)

          // Fields left undefined keep their value, while null is a value of its own and lifts a
          // limit or an expiry.
          const changed = patched(apiKey, {
            name,
            totalLimitMicrounits: patch.totalLimitMicrounits,
            dailyLimitMicrounits: patch.dailyLimitMicrounits,
            allowedModels: patch.allowedModels && [...patch.allowedModels],
            rpmLimit: patch.rpmLimit,
            modelGroupId: patch.modelGroupId,
            allowedIps: patch.allowedIps && [...patch.allowedIps],
            expiresAt: patch.expiresAt,
          })
          // The status is worked out again from the new expiry, so an expired key becomes active
          // once its date is removed. A disabled key stays disabled until enable is called.
          return store({
            ...changed,
            status: changed.status === 'disabled' ? 'disabled' : liveStatus(changed),
          })
        }),

      rotate: (keyId, key) =>
        writeOnce('api-key-rotate', key, { keyId }, () => {
          // The lookup comes first so that an unknown id cannot leave a stray secret in the map.
          // The key keeps its id, limits and status, and the old secret is overwritten.
          const apiKey = existingKey(keyId)
          const { prefix, suffix, secret } = newSecret()
          state.keySecrets.set(keyId, secret)
          return { ...store({ ...apiKey, prefix, suffix }), secret }
        }),

      enable: (keyId, key) =>
        writeOnce('api-key.enable', key, { keyId }, () => {
          const apiKey = existingKey(keyId)
          // Enabling a key whose date has passed gives 'expired', not 'active'.
          return store({ ...apiKey, status: liveStatus(apiKey) })
        }),

      disable: (keyId, key) =>
        writeOnce('api-key.disable', key, { keyId }, () => {
          store({ ...existingKey(keyId), status: 'disabled' })
        }),

      disableAll: key =>
        writeOnce('api-key.disable-all', key, {}, () => {
          // Counted before the change, since afterwards no key has the status 'active'. Expired
          // keys keep their status.
          const disabled = countActiveKeys(state)
          state.apiKeys = state.apiKeys.map(apiKey =>
            apiKey.status === 'active' ? { ...apiKey, status: 'disabled' } : apiKey,
          )
          return { disabled }
        }),

      remove: (keyId, key) =>
        writeOnce('api-key.delete', key, { keyId }, () => {
          // An unknown id has no status and passes, so a repeated removal does nothing. An expired
          // key may go without being disabled first.
          if (findKey(keyId)?.status === 'active') {
            throw refusal(409, API_ERROR_CODES.CONFLICT, '请先禁用这把 Key 再删除')
          }
          state.apiKeys = state.apiKeys.filter(({ id }) => id !== keyId)
          // The secret must go with the record, or it would stay in the map with no key to own it.
          state.keySecrets.delete(keyId)
        }),
    },

    usage: usageOperations(context),

    leaderboard: {
      get: () =>
        read(() => ({
          updatedAt: state.leaderboardRefreshedAt ?? LEADERBOARD_SEED_TIME,
          source: 'artificialanalysis.ai',
          attributionUrl: 'https://artificialanalysis.ai/',
          isSeed: state.leaderboardRefreshedAt === null,
          models: [...DEMO_LEADERBOARD_MODELS],
        })),
    },

    admin: {
      refreshLeaderboard: () =>
        write(() => {
          const fetchedAt = nowText()
          state.leaderboardRefreshedAt = fetchedAt
          return { fetchedAt, models: DEMO_LEADERBOARD_MODELS.length }
        }),
    },
  } satisfies Pick<QichuanApi, 'apiKeys' | 'usage' | 'leaderboard'> & ApiPart
}
