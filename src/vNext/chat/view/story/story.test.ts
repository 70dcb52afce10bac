import { expect, it } from 'vitest'
import type { ChatItem, Model, Stateboard } from '../../../core/api/types'
import { model } from '../../../testing/records/models'
import { latestBoards, offeredModels } from './story'
import { waysOn } from './waysOn'

const item = (role: ChatItem['role'], content: string, more: Partial<ChatItem> = {}): ChatItem => ({
  id: content,
  role,
  content,
  status: 'completed',
  createdAt: '',
  ...more,
})
const offer = item('assistant', '灯灭了，你打算怎么做？\n\n1. 上楼\n2. 开门')

it('offers the options of the last answer, and to begin while nobody has spoken', () => {
  const opening = waysOn([offer], true, 'script')
  expect(opening.choices.map(({ action }) => action)).toEqual(['上楼', '开门'])
  expect(opening.quickReplies).toEqual(['开始'])
  expect(waysOn([item('user', '好'), offer], true, 'script').quickReplies).toEqual([])
  expect(waysOn([offer], true, 'chat').quickReplies).toEqual([])
})

it('offers nothing outside a story, while an answer grows or after a question', () => {
  expect(waysOn([offer], false, 'chat').choices).toEqual([])
  expect(waysOn([{ ...offer, status: 'streaming' }], true, 'script').choices).toEqual([])
  expect(waysOn([offer, item('user', '上楼')], true, 'script').choices).toEqual([])
})

it('finds the newest board and the one before it', () => {
  const boards: Stateboard[] = [{ 体力: 45 }, {}, { 体力: 50 }]
  const items = boards.map((stateboard, index) => item('assistant', String(index), { stateboard }))
  expect(latestBoards(items)).toEqual([{ 体力: 50 }, { 体力: 45 }])
  expect(latestBoards([])).toEqual([null, null])
})

it('offers a tavern nothing that draws', () => {
  const drawing: Partial<Model> = {
    capabilities: ['image'],
    imageRefSupported: true,
    imagePricePerImageMicrounits: 1,
  }
  const models = [model({ id: 'teller' }), model({ id: 'painter', ...drawing })]
  const offer = { models, groups: null, activeGroupId: null, divinationModels: [] }
  const offered = (tavernModels: readonly string[] | null) =>
    offeredModels({ ...offer, tavernModels }).map(({ id }) => id)
  expect([offered(null), offered([])]).toEqual([['teller', 'painter'], ['teller']])
})
