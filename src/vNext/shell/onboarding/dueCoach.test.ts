// @vitest-environment jsdom
import { beforeEach, expect, it } from 'vitest'
import {
  completeCoachSection,
  markOnboardingDone,
  recordTipShown,
  seedCoachMarks,
  setTipsMuted,
  startTipsClock,
  TIP_GAP_MS,
} from '../kit/guides/marks'
import { dueCoach } from './dueCoach'

const TOUR_END = 1_800_000_000_000
const FIRST_TIP = TOUR_END + TIP_GAP_MS

function due(path: string, now = TOUR_END): string | null {
  const found = dueCoach('u1', path, now)
  if (found?.kind === 'section') return found.script.id
  return found?.kind === 'tip' ? found.tip.id : (found?.kind ?? null)
}

beforeEach(() => {
  localStorage.clear()
  document.body.innerHTML = ''
  expect(due('/chat')).toBeNull()
  markOnboardingDone('u1', TOUR_END)
  seedCoachMarks('u1')
  startTipsClock('u1', TOUR_END)
})

it('explains what the page shows: the model picker while it is open, nothing under other surfaces', () => {
  expect([due('/chat'), due('/me'), due('/wallet')]).toEqual(['home', 'me', null])
  document.body.innerHTML = '<i class="qc-sheet-overlay"></i><div class="qc-sheet"></div>'
  expect([due('/chat'), due('/me')]).toEqual(['waiting', 'waiting'])
  document
    .querySelector('.qc-sheet')
    ?.append(Object.assign(document.createElement('i'), { className: 'qc-mp-tabs' }))
  expect(due('/chat')).toBe('model-picker')
  document.body.innerHTML = '<div class="qc-onboard"></div>'
  expect(due('/chat')).toBe('waiting')
})

it('reminds of one control at a time, once the sections of the page are through', () => {
  completeCoachSection('u1', 'home')
  expect(due('/chat', FIRST_TIP)).toBe('waiting')
  completeCoachSection('u1', 'model-picker')
  expect([due('/chat', FIRST_TIP - 1), due('/chat', FIRST_TIP)]).toEqual([null, 'token'])

  recordTipShown('u1', 'token', FIRST_TIP)
  expect(due('/chat', FIRST_TIP + TIP_GAP_MS)).toBe('token')
  recordTipShown('u1', 'token', FIRST_TIP + TIP_GAP_MS)
  expect(due('/chat', FIRST_TIP + 2 * TIP_GAP_MS)).toBe('context')

  setTipsMuted('u1', true)
  expect([due('/chat', FIRST_TIP + 2 * TIP_GAP_MS), due('/me')]).toEqual([null, null])
})
