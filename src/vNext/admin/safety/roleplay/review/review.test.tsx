// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../../core/api/QichuanApi'
import type { CardReview, PublishRequest } from '../../../../core/api/types'
import { createApiError, createNetworkError } from '../../../../core/errors'
import { openTestPart } from '../../../../testing/openTestPart'
import { publishRequest } from '../../../../testing/records/roleCards'
import { RoleplayReviewDesk } from './RoleplayReviewDesk'
import { reviewPieces } from './reviewPieces'

type Admin = QichuanApi['admin']
type Span = readonly [start: number, end: number, action?: 'block' | 'flag']

const reviewOf = (...spans: readonly Span[]): CardReview => ({
  action: 'block',
  fields: [
    {
      field: 'intro',
      action: 'block',
      findings: spans.map(([start, end, action = 'block']) => ({
        action,
        category: '',
        term: '',
        spans: [{ start, end }],
      })),
    },
  ],
})

const TEXT = 'abcdefghijklmno'

it.each<[string, Span[], string]>([
  [
    'overlapping findings',
    [
      [5, 9],
      [7, 12],
    ],
    'abcde[fghi]jklmno',
  ],
  [
    'findings outside the text',
    [
      [12, 20],
      [-1, 2],
      [4, 4],
    ],
    TEXT,
  ],
  [
    'findings in any order',
    [
      [10, 12],
      [3, 6, 'flag'],
    ],
    'abc(def)ghij[kl]mno',
  ],
  [
    'findings that touch each other and the ends',
    [
      [0, 2],
      [2, 15, 'flag'],
    ],
    '[ab](cdefghijklmno)',
  ],
])('%s', (_, spans, marked) => {
  const look = { block: '[]', flag: '()' }
  const shown = reviewPieces(TEXT, reviewOf(...spans), 'intro').map(({ text, action }) =>
    action ? `${look[action][0]}${text}${look[action][1]}` : text,
  )
  expect(shown.join('')).toBe(marked)
  expect(reviewPieces(TEXT, reviewOf(...spans), 'tags')).toEqual([{ text: TEXT, start: 0, action: null }])
})

const request = (name: string, vary: Partial<PublishRequest> = {}) => {
  const content = { id: name, name, type: 'script', wordCount: 12, status: 'hidden' } as const
  return publishRequest({ id: name, content, lore: [], coverUrl: null, ...vary })
}

async function open(names: string, vary: Partial<PublishRequest> = {}) {
  let queue = names.split(' ').map(name => request(name, vary))
  const settle = (id: string) => {
    const [settled = request(id)] = queue.filter(request => request.id === id)
    queue = queue.filter(request => request.id !== id)
    return settled
  }
  const approve = vi.fn<Admin['approveRoleplayPublishRequest']>(async id => settle(id))
  const reject = vi.fn<Admin['rejectRoleplayPublishRequest']>(async id => settle(id))
  const onSettled = vi.fn()
  const page = await openTestPart(<RoleplayReviewDesk keep="" onSettled={onSettled} />, {
    admin: {
      roleplayPublishRequests: async () => queue,
      approveRoleplayPublishRequest: approve,
      rejectRoleplayPublishRequest: reject,
    },
  })
  return {
    page,
    approve,
    reject,
    onSettled,
    settle,
    arrive(name: string) {
      queue = [request(name), ...queue]
    },
    read: () => page.element.querySelector('article b')?.textContent,
  }
}

it('a letter decides on the script in sight, and nothing else that is pressed does', async () => {
  const { page, approve, read, onSettled } = await open('甲 乙 丙')
  for (const init of [
    { ctrlKey: true },
    { metaKey: true },
    { altKey: true },
    { repeat: true },
    { keyCode: 229 },
  ]) {
    await page.press('a', init)
  }
  await page.type('textarea', '好')
  await page.press('a')
  expect(approve).not.toHaveBeenCalled()

  await page.perform(() => page.find('textarea').blur())
  await page.press('A')
  // The second half of a double press.
  await page.press('A')
  expect(approve.mock.calls).toEqual([['甲', '好']])
  expect(read()).toBe('乙')
  expect(page.find('textarea')).toMatchObject({ value: '' })
  expect(onSettled).toHaveBeenCalledOnce()
})

it('a rejection says why', async () => {
  const { page, reject } = await open('甲 乙')
  await page.press('r')
  expect(page.toasts()).toEqual(['驳回要附理由（用户要能看懂该改哪里）'])
  expect(document.activeElement).toBe(page.find('textarea'))
  await page.type('textarea', ' 结尾太短 ')
  await page.press('Tab')
  expect(document.activeElement).toBe(page.find('驳回（留仅自用）（R）'))
  await page.click('驳回（留仅自用）（R）')
  expect(reject.mock.calls).toEqual([['甲', '结尾太短']])
})

it('what is read stays in sight when another request arrives above it; skipping goes round', async () => {
  const { page, arrive, read } = await open('甲 乙')
  await page.click('跳过这条')
  expect(read()).toBe('乙')
  arrive('丙')
  await page.click('刷新')
  expect(read()).toBe('乙')
  expect(page.text()).toContain('第 3 / 3 条')
  await page.click('跳过这条')
  expect(read()).toBe('丙')
})

it('after a decision comes what was not yet read, then what was skipped longest ago', async () => {
  const start = performance.now()
  const clock = vi.spyOn(performance, 'now')
  const { page, read } = await open('甲 乙 丙 丁')
  const approveLater = async (minutes: number) => {
    clock.mockReturnValue(start + minutes * 60_000)
    await page.click('通过并上架（A）')
  }
  await page.click('跳过这条')
  await approveLater(1)
  expect(read()).toBe('丙')
  await page.click('跳过这条')
  await page.click('跳过这条')
  await page.click('跳过这条')
  expect(read()).toBe('丙')
  await approveLater(2)
  expect(read()).toBe('丁')
  clock.mockRestore()
})

it('a note belongs to the script that it was written for', async () => {
  const { page, reject, read } = await open('甲 乙')
  await page.type('textarea', '结尾太短')
  await page.click('跳过这条')
  expect(read()).toBe('乙')
  expect(page.find('textarea')).toMatchObject({ value: '' })
  await page.perform(() => page.find('textarea').blur())
  await page.press('r')
  expect(reject).not.toHaveBeenCalled()
  await page.click('跳过这条')
  expect(page.find('textarea')).toMatchObject({ value: '结尾太短' })
})

it('a script that goes away while somebody writes leaves them in the note, where letters decide nothing', async () => {
  const { page, approve, settle, read } = await open('甲 乙')
  await page.perform(() => page.find('textarea').focus())
  settle('甲')
  await page.click('刷新')
  expect(read()).toBe('乙')
  expect(document.activeElement).toBe(page.find('textarea'))
  await page.press('a')
  expect(approve).not.toHaveBeenCalled()
})

it('a request that somebody else has settled leaves the desk; pressed again, the key does not mean the next', async () => {
  const { page, approve, settle, read, onSettled } = await open('甲 乙')
  approve.mockImplementationOnce(async id => {
    settle(id)
    throw createApiError({ code: 'ROLEPLAY_REQUEST_SETTLED', message: '该申请已处理过', status: 409 })
  })
  await page.press('a')
  expect(page.toasts()).toEqual(['该申请已处理过'])
  expect(onSettled).toHaveBeenCalledOnce()
  expect(read()).toBe('乙')
  await page.press('a')
  expect(approve).toHaveBeenCalledOnce()
})

it('a script whose decision had no answer stays in sight: pressed again, the key means it and no unread one', async () => {
  const { page, approve, settle, read } = await open('甲 乙')
  approve.mockImplementationOnce(async id => {
    settle(id)
    throw createNetworkError()
  })
  await page.click('通过并上架（A）')
  expect(read()).toBe('甲')
  approve.mockRejectedValueOnce(
    createApiError({ code: 'ROLEPLAY_REQUEST_SETTLED', message: '', status: 409 }),
  )
  await page.press('a')
  expect(approve.mock.calls.map(([id]) => id)).toEqual(['甲', '甲'])
  expect(read()).toBe('乙')
})

it('a script that was deleted has no cover and no words left', async () => {
  const { page } = await open('甲', { content: null, coverUrl: 'data:image/png;base64,' })
  expect(page.text()).toContain('（内容已删除）')
  expect(page.text()).toContain(' · 0 字 · ')
  expect(page.text()).not.toContain('自传封面')
  expect(page.has('跳过这条')).toBe(false)
})
