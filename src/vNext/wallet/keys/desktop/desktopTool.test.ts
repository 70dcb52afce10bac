import { expect, test } from 'vitest'
import { model } from '../../../testing/records/models'
import { buildCcSwitchImportUrl, importChoices } from './importLink'
import { watchToolLaunch } from './toolLaunch'

test('the link says where, with what and as whom', () => {
  const request = { apiHost: 'https://a.b/', apiKey: 'qc_live_1', haikuModel: 'small' }
  expect(
    buildCcSwitchImportUrl({ ...request, app: 'claude', name: ' 我 a*b ', model: 'm', homepage: 'h' }),
  ).toBe(
    'ccswitch://v1/import?resource=provider&app=claude&name=%E6%A0%96%E5%B7%9D+%C2%B7+%E6%88%91+a*b' +
      '&endpoint=https%3A%2F%2Fa.b&apiKey=qc_live_1&model=m&haikuModel=small&homepage=h',
  )
  expect(buildCcSwitchImportUrl({ ...request, app: 'codex', name: '  ', model: '' })).toBe(
    'ccswitch://v1/import?resource=provider&app=codex&name=%E6%A0%96%E5%B7%9D' +
      '&endpoint=https%3A%2F%2Fa.b%2Fv1&apiKey=qc_live_1',
  )
})

const SMALL = 'claude-haiku-4-5'
const MODELS = [
  model({ id: 'claude-big', status: 'available' }),
  model({ id: SMALL, status: 'degraded' }),
  model({ id: 'claude-resting', status: 'maintenance' }),
  model({ id: 'claude-gone', status: 'offline' }),
  model({ id: 'gpt-5', status: 'available' }),
]

test.each([
  ['no restriction', 'claude', [], ['claude-big', SMALL, 'claude-resting'], SMALL, null],
  ['one that leaves the family out', 'claude', ['gpt-5'], [], null, 'family'],
  [
    'one that lets in a resting model alone',
    'claude',
    ['claude-resting'],
    ['claude-resting'],
    null,
    'family',
  ],
  ['one without the small model', 'claude', ['claude-big'], ['claude-big'], null, { smallModel: SMALL }],
  ['the other tool', 'codex', ['gpt-5'], ['gpt-5'], null, null],
] as const)('a key with %s', (_, tool, allowed, candidates, smallModel, obstacle) => {
  expect(importChoices(tool, MODELS, [...allowed])).toMatchObject({
    candidates: candidates.map(id => ({ id })),
    smallModel,
    obstacle,
  })
})

test('a launch is told once, by whatever comes first', () => {
  const events: Record<string, () => void> = {}
  const listen = (name: string) => (action: () => void) => {
    events[name] = action
    return () => delete events[name]
  }
  const told: string[] = []
  const watch = () =>
    watchToolLaunch(1, outcome => told.push(outcome), {
      schedule: listen('timer'),
      onFocusLost: listen('blur'),
    })
  watch()
  events.blur?.()
  expect([told, Object.keys(events)]).toEqual([['launched'], []])
  watch()
  events.timer?.()
  expect([told.at(-1), Object.keys(events)]).toEqual(['no-reaction', []])
  watch()()
  expect(Object.keys(events)).toEqual([])
})
