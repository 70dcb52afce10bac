import type { LedgerEntry, UsageRecord, Wallet } from '../../core/api/types'
import type { DemoContext } from '../engine/context'
import { randomUuid } from '../engine/ids'

/** How much each amount grows; negative for less. */
export type WalletChange = Partial<
  Pick<Wallet, 'availableMicrounits' | 'reservedMicrounits' | 'lifetimeSpentMicrounits'>
>

export function changedWallet(wallet: Wallet, change: WalletChange, updatedAt: string): Wallet {
  // The ready-made text of the balance would be out of date.
  const { displayAvailable, ...rest } = wallet
  return {
    ...rest,
    availableMicrounits: wallet.availableMicrounits + (change.availableMicrounits ?? 0),
    reservedMicrounits: wallet.reservedMicrounits + (change.reservedMicrounits ?? 0),
    lifetimeSpentMicrounits: wallet.lifetimeSpentMicrounits + (change.lifetimeSpentMicrounits ?? 0),
    updatedAt,
  }
}

/** Moves money of the demo user; checks of the balance are the caller's. */
export function changeWallet({ state, nowText }: DemoContext, change: WalletChange): Wallet {
  state.wallet = changedWallet(state.wallet, change, nowText())
  return state.wallet
}

type AppUse = Pick<UsageRecord, 'requestId' | 'model' | 'costMicrounits' | 'durationMs'> &
  Partial<UsageRecord>

/** Notes a request that the user made in the app itself. */
export function recordUsage({ state, nowText }: DemoContext, use: AppUse): UsageRecord {
  const usage: UsageRecord = {
    apiKeyId: null,
    source: 'app',
    inputTokens: 0,
    outputTokens: 0,
    cachedInputTokens: 0,
    priceVersion: '2026-07-01',
    status: 'succeeded',
    createdAt: nowText(),
    ...use,
  }
  state.usage = [usage, ...state.usage]
  return usage
}

/** Notes a request and takes its cost from the balance, without a ledger entry. */
export function chargeUsage(context: DemoContext, use: AppUse): { usage: UsageRecord; wallet: Wallet } {
  const usage = recordUsage(context, use)
  return { usage, wallet: changeWallet(context, { availableMicrounits: -usage.costMicrounits }) }
}

/** Notes a movement, after the wallet was changed. */
export function postLedgerEntry(
  { state, nowText }: DemoContext,
  entry: Pick<LedgerEntry, 'type' | 'amountMicrounits' | 'referenceType' | 'referenceId' | 'description'>,
): LedgerEntry {
  const posted: LedgerEntry = {
    id: randomUuid(),
    ...entry,
    availableAfterMicrounits: state.wallet.availableMicrounits,
    reservedAfterMicrounits: state.wallet.reservedMicrounits,
    status: 'posted',
    createdAt: nowText(),
  }
  state.ledger = [posted, ...state.ledger]
  return posted
}
