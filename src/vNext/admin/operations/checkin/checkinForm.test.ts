import { expect, it } from 'vitest'
import type { CheckinConfig } from '../../../core/api/types'
import {
  type CheckinForm,
  checkCheckinForm,
  checkinConfigToForm,
  microToYuanText,
  policyChanges,
} from './checkinForm'

const server: CheckinConfig = {
  enabled: true,
  dailyMicrounits: 50_000,
  day7Multiplier: 3,
  budgetMonthlyMicrounits: 0,
  perIpDailyCap: 5,
  revision: 'r1',
  todayCount: 0,
  monthSpentMicrounits: 0,
}

it.each([
  [
    { daily: ' .5 ', multiplier: '07' },
    { dailyMicrounits: 500_000, day7Multiplier: 7 },
  ],
  [
    { daily: '5.', budget: '100000' },
    { dailyMicrounits: 5_000_000, budgetMonthlyMicrounits: 1e11 },
  ],
  [{ ipCap: '8' }, { perIpDailyCap: 8 }],
  // Typed, but worth the same.
  [{ daily: '0.050' }, {}],
])('%j is sent as %j', (typed, sent) => {
  const checked = checkCheckinForm({ ...checkinConfigToForm(server), ...typed })
  if (checked.fault !== undefined) throw new Error(checked.fault)
  expect(policyChanges(checked.input, server)).toEqual(sent)
})

it.each<[Partial<CheckinForm>, field: string]>([
  [{ daily: '', multiplier: '0' }, 'daily'],
  [{ daily: '.' }, 'daily'],
  [{ daily: '5.000001' }, 'daily'],
  [{ daily: '0.0000001' }, 'daily'],
  [{ daily: '-1' }, 'daily'],
  [{ budget: '100000.5' }, 'budget'],
  [{ multiplier: '7.0' }, 'multiplier'],
  [{ multiplier: '11' }, 'multiplier'],
  [{ ipCap: '1001' }, 'ipCap'],
])('%j is refused', (typed, field) => {
  expect(checkCheckinForm({ ...checkinConfigToForm(server), ...typed })).toMatchObject({ field })
})

it('shows amounts without needless zeros', () => {
  expect([50_000, 0, 100_000_000_000].map(microToYuanText)).toEqual(['0.05', '0', '100000'])
})
