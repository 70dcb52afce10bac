import type { LedgerReferenceType, Wallet } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { refusal } from '../../engine/errors'
import { changeWallet, postLedgerEntry } from '../../shared/money'

/** How a movement changes the balance and what is held back, in units of the cost. */
const MOVEMENTS = {
  charge: { type: 'settle', available: -1, reserved: 0 },
  reserve: { type: 'reserve', available: -1, reserved: 1 },
  settle: { type: 'settle', available: 0, reserved: -1 },
  release: { type: 'release', available: 1, reserved: -1 },
} as const

export interface Charge {
  cost: number
  referenceType: LedgerReferenceType
  referenceId: string
  description: string
}

/** Moves the money of a generation and notes it in the ledger. */
export function moveMoney(
  context: DemoContext,
  movement: keyof typeof MOVEMENTS,
  { cost, ...reference }: Charge,
): Wallet {
  const { type, available, reserved } = MOVEMENTS[movement]
  const amountMicrounits = available * cost
  const wallet = changeWallet(context, {
    availableMicrounits: amountMicrounits,
    reservedMicrounits: reserved * cost,
  })
  postLedgerEntry(context, { type, amountMicrounits, ...reference })
  return wallet
}

export const insufficientBalance = (message = '可用余额不足，请先充值后再生成') =>
  refusal(402, 'INSUFFICIENT_BALANCE', message)
