// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminUser, UserRole } from '../../../core/api/types'
import { demoUser } from '../../../core/demo/session'
import { createApiError } from '../../../core/errors'
import { openTestPage } from '../../../testing/openTestPage'
import { adminUser } from '../../../testing/records/people'
import { wallet } from '../../../testing/records/wallet'
import { AdminUsersPage } from './AdminUsersPage'

type AdminApi = Partial<QichuanApi['admin']>

const open = (users: readonly AdminUser[], { role, ...admin }: AdminApi & { role?: UserRole } = {}) =>
  openTestPage(<AdminUsersPage />, {
    role,
    address: '/admin/users?from=me',
    replace: { admin: { users: async () => ({ items: [...users], nextCursor: null }), ...admin } },
  })

type Page = Awaited<ReturnType<typeof open>>

const cells = (page: Page, column: string) => {
  const place = [...page.element.querySelectorAll('th')].findIndex(head => head.textContent === column)
  return [...page.element.querySelectorAll('tbody tr')].map(row => row.children[place])
}
const actions = (page: Page) =>
  cells(page, '操作').map(cell => [...(cell?.children ?? [])].map(action => action.textContent))

const plain = adminUser({ id: 'user-1', email: 'a+b@example.com', role: 'user', status: 'active' })

it('offers only what the viewer may do with each user', async () => {
  const users = [
    adminUser({ id: demoUser.id, role: 'admin' }),
    adminUser({ id: 'user-2', role: 'admin' }),
    adminUser({ id: 'user-3', role: 'operator', status: 'suspended' }),
  ]
  const page = await open(users)
  const always = ['用量', '流水', '调账', '分组']
  expect(actions(page)).toEqual([
    always,
    [...always, '重置密码', '停用'],
    [...always, '重置密码', '恢复', '撤销协管'],
  ])
  await page.close()

  const modelGroups = vi.fn()
  const readOnly = await open([plain], { role: 'operator', modelGroups })
  expect(actions(readOnly)).toEqual([['用量', '流水', '只读']])
  expect(readOnly.has('添加备注')).toBe(true)
  expect(modelGroups).not.toHaveBeenCalled()
  const links = [...readOnly.element.querySelectorAll('td a')].map(link => link.getAttribute('href'))
  expect(links).toEqual([
    '#/admin/usage?from=me&userId=user-1&userLabel=a%2Bb%40example.com',
    '#/admin/ledger?from=me&userId=user-1',
  ])
})

it('shows the balance after an adjustment, not the text of the old one', async () => {
  const before = wallet({ availableMicrounits: 1_000_000, displayAvailable: '一元' })
  const entry = { availableAfterMicrounits: 3_500_000, reservedAfterMicrounits: 0, createdAt: '' }
  const adjustWallet = vi.fn().mockResolvedValue(entry)
  const page = await open([{ ...plain, wallet: before }], { adjustWallet })
  expect(cells(page, '可用余额')[0]?.textContent).toBe('一元')
  await page.click('调账')
  await page.type('调整金额（元）', '2.5')
  await page.type('原因（必填，写入审计）', '体验金补发')
  await page.click('确认调账')
  expect(cells(page, '可用余额')[0]?.textContent).toBe('¥3.50')
})

it('posts no other adjustment on top of one that may be on its way, though the balance is still the old one', async () => {
  const lost = createApiError({ code: 'NETWORK_ERROR', message: '没有网络' })
  const adjustWallet = vi.fn<QichuanApi['admin']['adjustWallet']>().mockRejectedValue(lost)
  const page = await open([], {
    adjustWallet,
    users: async () => ({ items: structuredClone([plain, { ...plain, id: 'user-2' }]), nextCursor: null }),
  })
  const adjust = async (row: number) => {
    await page.perform(() => cells(page, '操作')[row]?.querySelector('button')?.click())
    await page.type('调整金额（元）', '5')
    await page.type('原因（必填，写入审计）', '体验金补发')
    await page.click('确认调账')
    await page.click('取消')
  }
  for (const row of [0, 1, 0]) await adjust(row)
  expect(adjustWallet.mock.calls.map(([input]) => input.expectedCurrentMicrounits)).toEqual([
    undefined,
    undefined,
    plain.wallet.availableMicrounits,
  ])
})

it('posts an adjustment once, and nothing on top of it, also when the page is loaded again', async () => {
  const lost = createApiError({ code: 'NETWORK_ERROR', message: '没有网络' })
  let balance = 1_000_000
  const adjustWallet = vi.fn<QichuanApi['admin']['adjustWallet']>(async () => {
    balance = 6_000_000
    throw lost
  })
  const page = await open([], {
    adjustWallet,
    users: async () => ({
      items: [{ ...plain, wallet: wallet({ availableMicrounits: balance }) }],
      nextCursor: null,
    }),
  })
  await page.click('调账')
  await page.type('调整金额（元）', '5')
  await page.type('原因（必填，写入审计）', '体验金补发')
  await page.click('确认调账')
  await page.show(null)
  await page.show(<AdminUsersPage />)
  await page.click('确认调账')
  const [first, again] = adjustWallet.mock.calls
  expect(again).toEqual(first)
  await page.type('原因（必填，写入审计）', '体验金补发，七月')
  await page.click('确认调账')
  expect(adjustWallet.mock.lastCall?.[0].expectedCurrentMicrounits).toBe(1_000_000)
})

it('resets a password once, however often it has to be asked, and shows it until it is saved', async () => {
  const resetUserPassword = vi
    .fn<QichuanApi['admin']['resetUserPassword']>()
    .mockRejectedValue(createApiError({ code: 'SERVER_ERROR', message: '服务繁忙', status: 500 }))
  const page = await open([plain], { resetUserPassword })
  const ask = async () => {
    await page.click('重置密码')
    await page.click('生成临时密码')
  }
  await ask()
  await page.click('生成临时密码')
  await page.click('取消')
  resetUserPassword.mockResolvedValue({ user: plain, tempPassword: 'qc-1234' })
  await ask()
  const [first, again, later] = resetUserPassword.mock.calls.map(([, key]) => key)
  expect(again).toBe(first)
  expect(later).not.toBe(first)

  await page.press('Escape')
  expect(page.find('临时密码')).toHaveProperty('value', 'qc-1234')
  await page.click('我已保存好')
  await page.until(() => !page.has('临时密码'))
})

it('asks before an account is suspended, and shows what became of it', async () => {
  const updateUserStatus = vi.fn(async () => ({ ...plain, status: 'suspended' as const }))
  const page = await open([plain], { updateUserStatus })
  await page.click('停用')
  expect(updateUserStatus).not.toHaveBeenCalled()
  await page.click('停用')
  expect(updateUserStatus).toHaveBeenCalledExactlyOnceWith('user-1', 'suspended')
  expect(cells(page, '状态')[0]?.textContent).toBe('已停用')
  expect(page.toasts()).toEqual(['已停用该用户'])
})

it('binds a user to groups that still exist, or to none', async () => {
  let modelGroups = [
    { id: 'gone', name: '旧分组' },
    { id: 'premium', name: '尊享' },
  ]
  const setUserModelGroups = vi.fn(async (_: string, ids: string[]) => {
    modelGroups = modelGroups.filter(({ id }) => ids.includes(id))
    return { modelGroups }
  })
  const users = async () => ({ items: [{ ...plain, modelGroups }], nextCursor: null })
  const page = await open([], { users, setUserModelGroups })
  await page.click('分组')
  await page.click('保存')
  expect(setUserModelGroups).toHaveBeenLastCalledWith('user-1', ['premium'])
  await page.click('分组')
  await page.click('清空')
  await page.click('保存')
  expect(setUserModelGroups).toHaveBeenLastCalledWith('user-1', [])
  expect(cells(page, '分组')[0]?.textContent).toBe('不限')
})
