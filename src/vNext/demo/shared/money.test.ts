import { expect, test } from 'vitest'
import { createStillClock } from '../engine/clock'
import { createDemoContext } from '../engine/context'
import { createDemoState } from '../state/create'
import { changeWallet, postLedgerEntry } from './money'

test('a reservation shows in the balance, whose ready-made text goes, and in the ledger', () => {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  const context = createDemoContext({ state, clock, scenario: () => 'normal', session: undefined })
  const before = state.wallet

  const wallet = changeWallet(context, { availableMicrounits: -500, reservedMicrounits: 500 })
  expect(wallet).toMatchObject({
    availableMicrounits: before.availableMicrounits - 500,
    reservedMicrounits: before.reservedMicrounits + 500,
    updatedAt: context.nowText(),
  })
  expect(wallet).not.toHaveProperty('displayAvailable')

  postLedgerEntry(context, {
    type: 'reserve',
    amountMicrounits: -500,
    referenceType: 'video_task',
    referenceId: 'task',
    description: '生成视频 5 秒 · 预扣冻结',
  })
  expect(state.ledger[0]).toMatchObject({
    status: 'posted',
    availableAfterMicrounits: wallet.availableMicrounits,
    reservedAfterMicrounits: wallet.reservedMicrounits,
  })
})
