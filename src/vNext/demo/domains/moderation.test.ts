/*
 * Tests the moderation part of the admin API against the demo state, and the lexicon validator
 * directly. Each test opens its own API on a fresh state, so changes made in one do not reach
 * another. The expected ids and counts come from the demo records, so changing those records means
 * changing the numbers here.
 */
import { describe, expect, test } from 'vitest'
import type { MockScenarioId } from '../../core/demo/scenarios'
import { createStillClock } from '../engine/clock'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'
import { validateLexiconEntries } from './review/lexiconEntries'

/**
 * The state is built from the time of the same still clock that the API gets, so time windows give
 * the same counts on every run. The state is returned as well, so a test can change or read
 * records behind the API.
 */
function open(scenario: MockScenarioId = 'normal') {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  return { state, api: createMockQichuanApi({ clock, state, getScenario: () => scenario }).admin }
}

test('events are found by kind, outcome, user and text', async () => {
  const { api } = open()
  // Event ids are reduced to their last digit to keep the expectations short, which works only
  // while that digit is unique.
  const find = async (query: Parameters<typeof api.moderationEvents>[0]) =>
    (await api.moderationEvents(query)).items.map(({ id }) => Number(id.slice(-1)))

  expect(await find({ action: 'attention' })).toEqual([1, 2, 3])
  expect(await find({ kind: 'imggen', action: '' })).toEqual([1, 2, 5, 7])
  expect(await find({ userId: 'u-demo-3', action: 'pass' })).toEqual([6])
  // Outer blanks and capitals in the search text do not prevent a match.
  expect(await find({ query: ' MEMBER102@ ' })).toEqual([2, 4])
  expect(await find({ cursor: '5', limit: 1 })).toEqual([6])
})

test('the summary counts a window of 1 to 720 hours', async () => {
  const { api } = open()
  expect(await api.moderationSummary(24)).toMatchObject({
    total: 5,
    flagged: 2,
    blocked: 1,
    byKind: { imggen: 3, chat: 1, video: 1, roleplay: 0 },
  })
  // Hours outside the range are moved to the nearest bound and not refused: 0 becomes 1 and 1000
  // becomes 720. The answer reports the hours that were really used.
  expect(await api.moderationSummary(0)).toMatchObject({ hours: 1, total: 3 })
  expect(await api.moderationSummary(1000)).toMatchObject({ hours: 720, total: 7 })
  expect(await open('empty').api.moderationSummary(48)).toMatchObject({ hours: 48, total: 0 })
  await expect(open('forbidden').api.moderationSummary(24)).rejects.toMatchObject({ code: 'FORBIDDEN' })
})

test('only categories that block can be set to refuse always', async () => {
  const { api } = open()
  // One category is repeated and one is not among those that block; the result keeps two of the
  // four, in the order sent.
  const hardBlockCategories = ['涉政', '深伪', '涉政', '天气']
  const settings = await api.updateModerationSettings({ promptBlockEnabled: true, hardBlockCategories })
  expect(settings).toMatchObject({ promptBlockEnabled: true, hardBlockCategories: ['涉政', '深伪'] })
  expect(settings.blockCategories).toHaveLength(9)
  // An empty update changes nothing and returns the current settings.
  expect(await api.updateModerationSettings({})).toEqual(settings)
})

test("a category takes the operators' words until it is reset", async () => {
  const { api } = open()
  const row = { category: '涉政', action: 'block' } as const
  const shown = async () =>
    (await api.moderationBlocklist()).categories.find(({ category }) => category === row.category)

  // Blanks are trimmed inside combinations too, and a combination counts as one term, which makes
  // three.
  await api.updateModerationBlocklistCategory({ ...row, entries: [' 甲 ', ['乙', ' 丙'], 'Ab'] })
  expect(await shown()).toMatchObject({
    customized: true,
    termCount: 3,
    defaultTermCount: 2,
    entries: ['甲', ['乙', '丙'], 'Ab'],
  })
  await api.resetModerationBlocklistCategory(row)
  expect(await shown()).toMatchObject({ customized: false, entries: ['法轮功', ['国旗', '焚烧']] })

  // A category exists only together with its action, so the same name under another action is
  // refused.
  const other = api.updateModerationBlocklistCategory({ ...row, action: 'flag', entries: [] })
  await expect(other).rejects.toMatchObject({
    code: 'INVALID_BLOCKLIST_CATEGORY',
    message: '分类「涉政」在 观察 档不存在：分类与档位跟随内置词库，不支持新增',
  })
})

describe('lexicon entries', () => {
  // Each row pairs the exact message with an input that causes it. Positions in the messages count
  // from 1. The list of 2001 empty strings gets the message about the count, so that check comes
  // before the one for empty entries.
  test.each<[message: string, entries: unknown]>([
    ['entries 必须是数组（词条为字符串，组合词条为字符串数组）', '词'],
    ['单分类最多 2000 条词条，现有 2001 条', Array(2001).fill('')],
    ['第 2 条词条不能为空（trim 后没有内容）', ['词', ' ']],
    ['第 1 条词条既不是字符串也不是字符串数组', [7]],
    ['第 1 条组合词条只有 1 个词：组合条件至少要 2 个词（单个词请直接用普通词条）', [['词']]],
    ['第 1 条组合词条的第 2 个词不是字符串', [['词', 7]]],
    ['第 1 条词条「--」是纯符号：英文词条需含字母或数字才能按整词匹配', ['--']],
    ['第 1 条词条「。！」只含标点或空白，归一化后为空，无法参与匹配', ['。！']],
    [`第 1 条词条「${'词'.repeat(20)}…」超长：101 字符 > 上限 100`, ['词'.repeat(101)]],
    ['第 2 条词条「a  B」与第 1 条重复（大小写/繁简/空白差异视为同一条）', ['A b', 'a  B']],
    ['第 2 条词条「Ｔ恤！」与第 1 条重复（大小写/繁简/空白差异视为同一条）', ['t 恤', 'Ｔ恤！']],
    [
      '第 2 条词条「乙+甲」与第 1 条重复（大小写/繁简/空白差异视为同一条）',
      [
        ['甲', '乙'],
        ['乙', '甲'],
      ],
    ],
  ])('are refused: %s', (message, entries) => {
    expect(() => validateLexiconEntries(entries)).toThrow(
      expect.objectContaining({ code: 'INVALID_BLOCKLIST_ENTRIES', message }),
    )
  })

  test('differ when one matches whole words and the other any place, or one is a combination', () => {
    // The last entry has 100 characters but 150 UTF-16 units, so it passes only if the limit of
    // 100 counts whole characters. The full-width letters are no duplicate of "abc", and neither
    // is the single word of the pair that contains it.
    const entries = ['abc', 'ａｂｃ', ['甲', '乙'], '甲', '😀a'.repeat(50)]
    expect(validateLexiconEntries(entries)).toEqual(entries)
  })
})

test("a user's conversations and videos can be looked through", async () => {
  const { api, state } = open()
  // The cursor is the id of the last item on the page, and the next page starts after it.
  const first = await api.moderationUserConversations('u-demo-1', { limit: 1 })
  expect(first).toMatchObject({ items: [{ id: 'conv-demo-1' }], nextCursor: 'conv-demo-1' })
  const rest = await api.moderationUserConversations('u-demo-1', { cursor: 'conv-demo-1' })
  expect(rest).toMatchObject({ items: [{ id: 'conv-demo-1b', archived: true }], nextCursor: null })

  await expect(api.moderationConversation('conv-demo-2')).rejects.toMatchObject({ message: '会话不存在' })
  const transcript = state.moderationConversations.get('conv-demo-1')
  const [message] = transcript?.messages ?? []
  // The copies go in front as older messages and push the transcript over the limit of 2000. The
  // last message is still the original one, so the cut falls on the oldest.
  if (transcript && message) transcript.messages.unshift(...Array(1995).fill({ ...message, id: 'old' }))
  const shown = await api.moderationConversation('conv-demo-1')
  expect(shown.messagesTruncated).toBe(true)
  expect(shown.messages).toHaveLength(2000)
  expect(shown.messages.at(-1)?.id).toBe('conv-demo-1-m6')

  const videos = (await api.moderationUserVideos('u-demo-2')).items
  expect(videos.map(({ status }) => status)).toEqual(['rejected', 'rejected', 'succeeded'])
  // Index 3 is the fourth event; the video that succeeded shows the same text as its prompt.
  expect(videos[2]?.prompt).toBe(state.moderationEvents[3]?.content)
  // The same call serves videos and images, told apart here by the type of the result.
  expect(await api.moderationImage(String(videos[2]?.videoId))).toMatchObject({ type: 'video/mp4' })
  expect(await api.moderationImage('img-demo-mod-1')).toMatchObject({ type: 'image/png' })
  expect((await api.moderationUserVideos('u-demo-1')).items).toEqual([])
})
