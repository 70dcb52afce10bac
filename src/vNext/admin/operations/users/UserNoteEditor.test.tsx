// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { AdminUser, AdminUserQuery, PageQuery } from '../../../core/api/types'
import { createApiError, createNetworkError } from '../../../core/errors'
import { leavePage } from '../../../shell/kit/routing/leaveGuard'
import { laterAnswer, openTestPart } from '../../../testing/openTestPart'
import { adminUser } from '../../../testing/records/people'
import { UserNoteEditor } from './UserNoteEditor'

const user = adminUser({ displayName: '周予安', adminNote: '老客户' })
const FIELD = '内部备注 · 周予安'

async function open(stored: AdminUser = user) {
  const setUserNote = vi.fn(async (userId: string, note: string) => ({ userId, adminNote: note || null }))
  const onSaved = vi.fn()
  const users = async () => ({ items: [stored], nextCursor: null })
  const page = await openTestPart(<UserNoteEditor user={user} onSaved={onSaved} />, {
    admin: { setUserNote, users },
  })
  await page.click('老客户')
  const leave = () => page.perform(() => page.find(FIELD).blur())
  return { page, setUserNote, onSaved, leave }
}

it('saves once on Enter, though the field is left as well', async () => {
  const { page, setUserNote, onSaved } = await open()
  expect(document.activeElement).toBe(page.find(FIELD))
  await page.type(FIELD, ' 电话联系 ')
  await page.press('Enter', { isComposing: true })
  expect(setUserNote).not.toHaveBeenCalled()
  await page.perform(() => {
    const field = page.find(FIELD)
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    field.blur()
  })
  expect(setUserNote).toHaveBeenCalledExactlyOnceWith(user.id, '电话联系')
  expect(onSaved).toHaveBeenCalledExactlyOnceWith(user.id, { adminNote: '电话联系' })
  expect(page.toasts()).toEqual(['已保存备注'])
  expect(page.has(FIELD)).toBe(false)
})

it.each([
  { what: 'Escape', text: '别的', leave: 'Escape' },
  { what: 'leaving it as it was', text: ' 老客户 ', leave: 'Enter' },
])('sends nothing after $what', async ({ text, leave }) => {
  const { page, setUserNote } = await open()
  await page.type(FIELD, text)
  await page.press(leave)
  expect([page.has(FIELD), setUserNote.mock.calls]).toEqual([false, []])
})

it('clears a note, and keeps the field after a failure', async () => {
  const failure = createApiError({ code: 'SERVER_ERROR', message: '服务繁忙', status: 500 })
  const { page, setUserNote, leave } = await open()
  setUserNote.mockRejectedValueOnce(failure)
  await page.type(FIELD, '')
  await leave()
  expect([page.has(FIELD), page.toasts()]).toEqual([true, ['服务繁忙']])
  await page.press('Enter')
  expect(page.toasts()).toContain('已清除备注')
})

it('keeps what was written when the page is left from within the field', async () => {
  const { page, setUserNote } = await open()
  const go = vi.fn()
  await page.type(FIELD, '电话联系')
  await page.perform(() => leavePage(go))
  expect(setUserNote).toHaveBeenCalledExactlyOnceWith(user.id, '电话联系')
  expect(go).toHaveBeenCalledOnce()
})

it('tells the list of a note that is saved after its row has left the view', async () => {
  const { page, setUserNote, onSaved } = await open()
  const answer = laterAnswer<{ userId: string; adminNote: string | null }>()
  setUserNote.mockReturnValueOnce(answer.promise)
  await page.type(FIELD, '电话联系')
  await page.press('Enter')
  await page.show(null)
  await page.perform(() => answer.resolve({ userId: user.id, adminNote: '电话联系' }))
  expect(onSaved).toHaveBeenCalledExactlyOnceWith(user.id, { adminNote: '电话联系' })
})

it('keeps what was written when the field went away with its page', async () => {
  const { page, setUserNote } = await open()
  await page.type(FIELD, '电话联系')
  await page.show(null)
  await page.show(<UserNoteEditor user={user} onSaved={vi.fn()} />)
  await page.click('未保存：电话联系')
  await page.press('Enter')
  expect(setUserNote).toHaveBeenCalledExactlyOnceWith(user.id, '电话联系')
  await page.show(null)
  const saved = <UserNoteEditor user={{ ...user, adminNote: '电话联系' }} onSaved={vi.fn()} />
  await page.show(saved)
  expect(page.text()).toBe('电话联系')
  await page.click('电话联系')
  await page.type(FIELD, '')
  await page.show(null)
  await page.show(saved)
  expect(page.text()).toBe('未保存：（空）')
})

it('is nobody else’s change when its own answer was lost, also where a search has many pages', async () => {
  const { page, setUserNote } = await open()
  let adminNote = user.adminNote
  const users = async ({ cursor }: PageQuery = {}) =>
    cursor
      ? { items: [{ ...user, adminNote }], nextCursor: null }
      : { items: [adminUser({ id: 'namesake' })], nextCursor: 'next' }
  page.replace({ admin: { setUserNote, users } })
  setUserNote.mockImplementationOnce(async (_, note) => {
    adminNote = note
    throw createNetworkError()
  })
  await page.type(FIELD, '电话联系')
  await page.press('Enter')
  await page.type(FIELD, '电话联系，周五')
  await page.press('Enter')
  expect(setUserNote).toHaveBeenLastCalledWith(user.id, '电话联系，周五')
})

it('covers no colleague’s note of a user whose address is another one by now', async () => {
  const { page, setUserNote } = await open()
  const now = { ...user, email: 'new@example.com', adminNote: '欠款未清' }
  const users = async ({ query = '' }: AdminUserQuery = {}) => ({
    items: [now].filter(({ email }) => email.includes(query)),
    nextCursor: null,
  })
  page.replace({ admin: { setUserNote, users } })
  await page.type(FIELD, '电话联系')
  await page.press('Enter')
  expect(page.has('现在的欠款未清')).toBe(true)
  expect(setUserNote).not.toHaveBeenCalled()
})
