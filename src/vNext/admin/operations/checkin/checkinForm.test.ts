import { expect, it } from 'vitest'
import type { CheckinConfig } from '../../../core/api/types'
import {
  type CheckinForm,
  checkCheckinForm,
  checkinConfigToForm,
  microToYuanText,
  rebaseCheckinForm,
  revisionPatch,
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
  if (!('policy' in checked)) throw new Error(checked.fault)
  expect(revisionPatch(checked.policy, server)).toEqual({ expectedRevision: 'r1', ...sent })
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

it('what was typed stays over a newer configuration, the rest follows it', () => {
  const typed = { ...checkinConfigToForm(server), daily: '0.050', enabled: false }
  const newer = { ...server, dailyMicrounits: 80_000, budgetMonthlyMicrounits: 1_500_000, day7Multiplier: 4 }
  expect(rebaseCheckinForm(typed, server, newer)).toEqual({
    enabled: false,
    daily: '0.050',
    budget: '1.5',
    multiplier: '4',
    ipCap: '5',
  })
  expect(microToYuanText(100_000_000_000)).toBe('100000')
})
