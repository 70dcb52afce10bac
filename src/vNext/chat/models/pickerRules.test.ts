import { expect, it } from 'vitest'
import type { Model } from '../../core/api/types'
import { setLang } from '../../core/i18n/translate'
import { groupSwitchDecision, pushRecentId, recentModels, searchModels, vendorSections } from './pickerRules'

const plain = { id: 'plain', multiplierMicros: 1_000_000 }
const dear = { id: 'dear', multiplierMicros: 2_000_000 }

it.each([
  [dear, plain, null, 'confirm'],
  [plain, dear, null, 'apply'],
  [plain, plain, null, 'same'],
  [dear, undefined, null, 'confirm'],
  [plain, undefined, null, 'apply'],
  [dear, plain, 'plain', 'busy'],
] as const)('decides on a switch of the price group (%#)', (target, active, switching, decision) => {
  expect(groupSwitchDecision(target, active, active?.id, switching)).toBe(decision)
})

const model = (id: string, displayName = id, status: Model['status'] = 'available') =>
  ({ id, displayName, status }) as Model

it('keeps five recent models and shows the first three that can be picked', () => {
  const recents = ['f', 'e', 'd', 'c', 'b', 'a'].reduceRight<string[]>((ids, id) => pushRecentId(ids, id), [])
  expect(recents).toEqual(['f', 'e', 'd', 'c', 'b'])
  expect(pushRecentId(recents, 'c')).toEqual(['c', 'f', 'e', 'd', 'b'])
  const offered = [model('b'), model('c'), model('d'), model('e', 'e', 'maintenance'), model('f')]
  expect(recentModels(offered, recents).map(({ id }) => id)).toEqual(['f', 'd', 'c'])
})

it('puts the platform’s own models first, then the makers with the most', () => {
  const offered = ['GPT 5', 'Gemini', 'Claude A', 'Claude B', 'Nano Banana'].map(name => model(name))
  expect(vendorSections(offered).map(({ name, models }) => [name, models.length])).toEqual([
    ['栖川', 1],
    ['Anthropic', 2],
    ['Google', 1],
    ['GPT', 1],
  ])
})

it('finds a model by its description as it is read', async () => {
  const offered = [model('a'), { ...model('b'), description: '通用推理与工具调用' }]
  await setLang('en')
  expect(searchModels(offered, ' Reasoning')).toEqual([offered[1]])
  await setLang('zh')
})
