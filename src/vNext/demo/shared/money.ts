import type { LedgerEntry, Wallet } from '../../core/api/types'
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
