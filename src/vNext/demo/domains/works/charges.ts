import type { LedgerReferenceType, Wallet } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { notFoundError, refusal } from '../../engine/errors'
import { changeWallet, postLedgerEntry } from '../../shared/money'
import type { DemoState, StoredModel } from '../../state/types'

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

/** Notes a finished picture or video among the user's requests. */
export function recordUse(
  { state, nowText }: DemoContext,
  use: { requestId: string; model: string; costMicrounits: number; durationMs: number },
): void {
  const priceVersion = state.models.find(({ id }) => id === use.model)?.priceVersion ?? 'tier-launch'
  state.usage = [
    {
      ...use,
      apiKeyId: null,
      source: 'app',
      inputTokens: 0,
      outputTokens: 0,
      cachedInputTokens: 0,
      priceVersion,
      status: 'succeeded',
      createdAt: nowText(),
    },
    ...state.usage,
  ]
}

export function findModel({ models }: DemoState, modelId: string): StoredModel {
  const model = models.find(({ id }) => id === modelId)
  if (!model) throw notFoundError('模型')
  return model
}

export const insufficientBalance = (message = '可用余额不足，请先充值后再生成') =>
  refusal(402, 'INSUFFICIENT_BALANCE', message)
