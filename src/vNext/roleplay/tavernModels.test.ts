import { describe, expect, it } from 'vitest'
import type { ModelStatus } from '../core/api/types'
import { chooseTavernModel, roleplayModelBlurb } from './tavernModels'

const model = (id: string, status: ModelStatus = 'available') => ({ id, status })

describe('the model that tells the story', () => {
  const offered = [model('first', 'offline'), model('second'), model('liked', 'maintenance'), model('usual')]
  const ask = { activeModelId: null, pickerModels: offered, knownModelIds: ['taken'], preferredModel: null }

  it.each([
    ['nothing is offered', { pickerModels: [], activeModelId: 'taken' }, { action: 'keep' }],
    ['the model is offered', { activeModelId: 'first' }, { action: 'keep' }],
    ['the model was taken off the list', { activeModelId: 'taken' }, { action: 'blocked' }],
    [
      'the model is gone',
      { activeModelId: 'gone', preferredModel: 'second' },
      { action: 'pick', id: 'second' },
    ],
    ['the preferred one is down', { preferredModel: 'liked' }, { action: 'pick', id: 'usual' }],
    ['nobody prefers anything', { defaultModel: null }, { action: 'pick', id: 'second' }],
    ['all are down', { pickerModels: offered.slice(0, 1) }, { action: 'pick', id: 'first' }],
  ])('when %s', (_, change, decision) => {
    expect(chooseTavernModel({ ...ask, defaultModel: 'usual', ...change })).toEqual(decision)
  })
})

it('prefers what administrators wrote about a model', () => {
  const model = { id: 'kimi-k3', description: '旗舰' }
  expect(roleplayModelBlurb(model, { 'kimi-k3': ' 慢热 ' })).toBe('慢热')
  expect(roleplayModelBlurb(model, { 'kimi-k3': ' ' })).toContain('顶配')
  expect(roleplayModelBlurb({ id: 'constructor', description: '旗舰' })).toBe('旗舰')
})
