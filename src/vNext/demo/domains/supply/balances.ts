/*
 * Keeps the list of upstream balance sources in the demo state and imitates refreshing them. Every
 * operation that returns sources passes them through balanceView, which works out the scope and
 * the yuan estimate anew, so a change of kind, amount or price shows at once. A refresh makes no
 * request: it takes a fixed sum off each source that has a credential. Changes to a single source
 * go through writeOnce with the caller's key, while a refresh needs no key.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { UpstreamBalance, UpstreamBalanceKind } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { notFoundError } from '../../engine/errors'
import { textOrNull } from '../../shared/textOrNull'

/** What a refresh finds spent since the last one. */
const SPENT_BETWEEN_REFRESHES = 1_230_000

/** Only the end of a credential is kept. */
function credentialView(credential: string | null | undefined) {
  // A text of four characters or fewer is its own suffix.
  const text = textOrNull(credential)
  return { hasCredential: text !== null, credentialSuffix: text?.slice(-4) ?? null }
}

const SCOPES: Readonly<Record<UpstreamBalanceKind, NonNullable<UpstreamBalance['balanceScope']>>> = {
  'newapi-account': 'account',
  'openai-dashboard': 'key_quota',
  deepseek: 'account',
  moonshot: 'account',
  manual: 'manual',
}

/** A source with what follows from its kind and its recharge price. */
function balanceView(source: UpstreamBalance): UpstreamBalance {
  const { kind, amountMicrounits: amount, cnyPerUnitMicrounits: price } = source
  // Amount and price are both in millionths, so their product is divided by a million once:
  // 9,230,000 × 250,000 gives 2,307,500. A price of null or 0 gives no estimate, but an amount of
  // 0 gives 0.
  const estimatedCnyMicrounits = amount !== null && price ? Math.round((amount * price) / 1_000_000) : null
  return { ...source, balanceScope: SCOPES[kind], estimatedCnyMicrounits }
}

/** The money left at upstream suppliers. */
export function createBalanceOperations({ state, nowText, adminRead, write, writeOnce }: DemoContext) {
  function refreshed(source: UpstreamBalance): UpstreamBalance {
    // A manual source has nothing to ask, so even its times stay as they are.
    if (source.kind === 'manual') return source
    // The attempt is recorded, but the amount and lastSuccessAt keep the values of the last good
    // reading.
    if (!source.hasCredential) return { ...source, lastFetchedAt: nowText(), lastError: '未配置凭据' }
    // An unknown amount counts as 0 and so becomes 0 after the first refresh; no balance falls
    // below that.
    const amountMicrounits = Math.max(0, (source.amountMicrounits ?? 0) - SPENT_BETWEEN_REFRESHES)
    const now = nowText()
    return { ...source, amountMicrounits, lastFetchedAt: now, lastSuccessAt: now, lastError: null }
  }

  return {
    upstreamBalances: () => adminRead(() => state.upstreamBalances.map(balanceView), { emptyValue: [] }),

    createUpstreamBalance: (input, key) =>
      writeOnce('admin.upstream-balance.create', key, input, () => {
        const now = nowText()
        const sortOrder = state.upstreamBalances.length
        const amountMicrounits = input.amountMicrounits ?? null
        // An amount sent along counts as a reading made now, so lastFetchedAt is set with it.
        // lastSuccessAt is left unset until a refresh succeeds.
        const created: UpstreamBalance = {
          id: `ubs_${sortOrder + 1}_${Math.floor(Math.random() * 1_000_000)}`,
          name: textOrNull(input.name) ?? '未命名上游',
          kind: input.kind ?? 'manual',
          baseUrl: textOrNull(input.baseUrl),
          ...credentialView(input.credential),
          amountMicrounits,
          currency: input.currency ?? 'CNY',
          cnyPerUnitMicrounits: input.cnyPerUnitMicrounits ?? null,
          quotaPerUnit: input.quotaPerUnit ?? null,
          note: textOrNull(input.note),
          lastFetchedAt: amountMicrounits === null ? null : now,
          lastError: null,
          sortOrder,
          createdAt: now,
          updatedAt: now,
        }
        state.upstreamBalances.push(created)
        return balanceView(created)
      }),

    updateUpstreamBalance: (sourceId, input, key) =>
      writeOnce('admin.upstream-balance.update', key, { sourceId, input }, () => {
        const source = state.upstreamBalances.find(({ id }) => id === sourceId)
        // Thrown before anything is assigned, so an unknown id changes nothing.
        if (!source) throw notFoundError('上游余额源')
        const now = nowText()
        const { name, kind, baseUrl, credential, amountMicrounits, currency, note } = input
        const { cnyPerUnitMicrounits, quotaPerUnit } = input
        // Object.assign skips the false that a field leaves behind when it was not sent. Undefined
        // therefore means "keep", while null clears a field such as the amount or the note. Only
        // an amount other than null counts as a new reading, which sets lastFetchedAt and clears
        // lastError. The name cannot be emptied: a blank one falls back to the old.
        Object.assign(
          source,
          { name: textOrNull(name) ?? source.name, updatedAt: now },
          kind !== undefined && { kind },
          baseUrl !== undefined && { baseUrl: textOrNull(baseUrl) },
          credential !== undefined && credentialView(credential),
          amountMicrounits !== undefined && { amountMicrounits },
          amountMicrounits != null && { lastFetchedAt: now, lastError: null },
          currency !== undefined && { currency },
          cnyPerUnitMicrounits !== undefined && { cnyPerUnitMicrounits },
          quotaPerUnit !== undefined && { quotaPerUnit },
          note !== undefined && { note: textOrNull(note) },
        )
        return balanceView(source)
      }),

    deleteUpstreamBalance: (sourceId, key) =>
      writeOnce('admin.upstream-balance.delete', key, { sourceId }, () => {
        // An unknown id leaves the list as it was and raises no error.
        state.upstreamBalances = state.upstreamBalances.filter(({ id }) => id !== sourceId)
      }),

    refreshUpstreamBalances: () =>
      write(() => {
        // The new amounts are stored before the views are made, so each refresh continues from the
        // last one.
        state.upstreamBalances = state.upstreamBalances.map(refreshed)
        return state.upstreamBalances.map(balanceView)
      }),
  } satisfies Partial<QichuanApi['admin']>
}
