// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../../core/api/QichuanApi'
import type { AdminRoleCard, AdminRoleCardPage } from '../../../../core/api/types'
import { createApiError } from '../../../../core/errors'
import { laterAnswer } from '../../../../testing/laterAnswer'
import { openTestPage } from '../../../../testing/openTestPage'
import type { TestPage } from '../../../../testing/openTestPart'
import { adminRoleCard } from '../../../../testing/records/roleCards'
import { matchesQuery } from './cardFilter'
import { batchQuestion } from './cardQuestions'
import { RoleplayLibrary } from './RoleplayLibrary'

type Admin = QichuanApi['admin']

const card = (name: string, vary: Partial<AdminRoleCard> = {}) =>
  adminRoleCard({ id: name, name, owner: null, status: 'published', divinationKind: null, ...vary })

const pageOf = (names: string, rest: Partial<AdminRoleCardPage> = {}): AdminRoleCardPage => ({
  items: names.split(' ').map(name => card(name)),
  nextCursor: null,
  ...rest,
})

async function open(admin: Partial<Admin>) {
  const page = await openTestPage(<RoleplayLibrary keep="" />, { replace: { admin } })
  const rows = () =>
    [...page.element.querySelectorAll('tbody tr')].map(row => row.querySelector('b')?.textContent).join(' ')
  return { page, rows }
}

it('a late further page does not join the list that was read anew', async () => {
  const further = laterAnswer<AdminRoleCardPage>()
  const roleplayCards = vi.fn<Admin['roleplayCards']>(async (_, query) =>
    query?.cursor ? further.promise : pageOf('甲 乙', { nextCursor: 'c', total: 9 }),
  )
  const { page, rows } = await open({
    roleplayCards,
    batchRoleplayCards: async () => [{ id: '甲', ok: true }],
  })
  await page.click('加载更多')
  await page.click('选择 甲')
  await page.click('批量上架')
  await page.until(() => page.toasts().includes('1 项已上架'))
  await page.perform(() => further.resolve(pageOf('丙')))
  expect(rows()).toBe('甲 乙')
  expect(page.text()).toContain('已加载 2 条（还有更多）（共 9 条）')
  expect(page.has('批量操作')).toBe(false)
})

it('a card hidden or deleted here is shown as such, without another look at the list', async () => {
  const roleplayCards = vi.fn<Admin['roleplayCards']>(async () => pageOf('甲 乙 丙', { total: 120 }))
  const { page, rows } = await open({
    roleplayCards,
    updateRoleplayCard: async (id, patch) => card(id, patch),
    deleteRoleplayCard: async () => {},
  })
  await page.click('在架')
  const asked = roleplayCards.mock.calls.length
  await page.click('下架')
  await page.click('下架')
  expect(page.find('tbody tr').textContent).toContain('隐藏')
  await page.click('全选已加载的 3 条（共 120 条）')
  await page.click('删除')
  await page.click('删除')
  expect(rows()).toBe('乙 丙')
  expect(page.text()).toContain('（共 119 条）')
  expect(page.text()).toContain('已选 2 项')
  expect(roleplayCards).toHaveBeenCalledTimes(asked)
})

it('a new filter lets the selection go, and narrows at once what is there', async () => {
  let found = laterAnswer<AdminRoleCardPage>()
  const { page, rows } = await open({
    roleplayCards: async (_, query) => (query?.q ? found.promise : pageOf('Anna Benjamin')),
  })
  await page.click('选择 Anna')
  await page.type('按名字搜索', ' ben')
  await page.until(() => rows() === 'Benjamin')
  expect(page.has('批量操作')).toBe(false)
  await page.type('按名字搜索', 'nobody')
  await page.until(() => rows() === '')
  expect(page.text()).not.toContain('没有匹配的内容')
  await page.perform(() => found.reject(createApiError({ code: 'DOWN', message: '读不出来', status: 500 })))
  expect(page.text()).toContain('读不出来')
  expect(page.text()).not.toContain('没有匹配的内容')
  found = laterAnswer()
  await page.click('重试')
  await page.perform(() => found.resolve({ items: [], nextCursor: null }))
  expect(page.text()).toContain('没有匹配的内容')
})

it('“all” are the rows in sight, not also those that a reload has taken away', async () => {
  const { page } = await open({
    roleplayCards: async (_, query) => (query?.cursor ? pageOf('丙') : pageOf('甲 乙', { nextCursor: 'c' })),
    updateRoleplayCard: async id => card(id),
  })
  await page.click('加载更多')
  await page.click('全选已加载的 3 条')
  await page.click('编辑')
  await page.click('保存')
  await page.until('已加载 2 条')
  expect(page.text()).toContain('已选 3 项')
  await page.click('全选已加载的 2 条')
  expect(page.text()).toContain('已选 2 项')
})

it('a question about one card outlasts the publishing of another', async () => {
  const published = laterAnswer<AdminRoleCard>()
  const { page } = await open({
    roleplayCards: async () => ({ items: [card('甲', { status: 'hidden' }), card('乙')], nextCursor: null }),
    updateRoleplayCard: () => published.promise,
  })
  await page.click('上架')
  await page.click('删除')
  await page.perform(() => published.resolve(card('甲')))
  expect(page.toasts()).toEqual(['已上架'])
  expect(page.find('[role=dialog]').textContent).toContain('删除「甲」？')
})

it.each<[string, (page: TestPage) => Promise<void>]>([
  ['the characters', page => page.click('角色')],
  ['something else', page => page.show(null)],
])('an import goes on behind %s, and says what was refused', async (_, leave) => {
  const refused = laterAnswer<AdminRoleCard>()
  const { page } = await open({
    roleplayCards: async () => pageOf('甲'),
    createRoleplayCard: () => refused.promise,
  })
  await page.click('剧本')
  const input = page.find('[type=file]')
  const file = { name: '第一卷.txt', arrayBuffer: async () => new ArrayBuffer(1) }
  Object.defineProperty(input, 'files', { value: [file] })
  await page.perform(() => input.dispatchEvent(new Event('change', { bubbles: true })))
  await leave(page)
  await page.perform(() =>
    refused.reject(createApiError({ code: 'PROMPT_BLOCKED', message: '含硬拦词', status: 400 })),
  )
  await page.show(<RoleplayLibrary keep="" />)
  await page.until('第一卷.txt：含硬拦词')
})

it('users keep their own characters to themselves', async () => {
  const owner = { id: 'u', email: 'lin@example.com', displayName: null }
  const { page } = await open({
    roleplayCards: async type => ({
      items: [card('甲', { type, owner, status: 'hidden' })],
      nextCursor: null,
    }),
  })
  expect(page.text()).toContain('用户：lin@example.com')
  expect(page.has('上架')).toBe(false)
  await page.click('剧本')
  expect(page.has('上架')).toBe(true)
})

it.each([
  [{ q: 'ANN' }, true],
  [{ q: '渡口' }, true],
  [{ q: 'ben' }, false],
  [{ q: 'ann', status: 'hidden' as const }, false],
])('%j finds the card: %s', (query, isFound) => {
  expect(matchesQuery(query)({ name: 'Anna', intro: '渡口的灯', status: 'published' })).toBe(isFound)
})

it('a question about many cards tells of doors to the Mystic Hall and of cards that are not loaded', () => {
  const selected = { count: 3, entryCount: 1, total: undefined, hasMore: true }
  expect(batchQuestion('delete', selected)).toEqual({
    title: '批量删除 3 项？',
    message:
      '选中含 1 张玄学馆入口卡，删除后对应玩法入口从玄学馆消失。内容与媒体一并删除，已有会话降级为普通聊天。此操作不可撤销。 内容库还有未加载的条目，本次只处理已选中的 3 条。',
  })
})
