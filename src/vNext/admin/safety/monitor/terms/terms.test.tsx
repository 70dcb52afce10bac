// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../../core/api/QichuanApi'
import type { Blocklist } from '../../../../core/api/types'
import { createApiError } from '../../../../core/errors'
import { forgetViews } from '../../../../shell/kit/data/keptViews'
import { laterAnswer } from '../../../../testing/laterAnswer'
import { openTestPage } from '../../../../testing/openTestPage'
import { openTestPart } from '../../../../testing/openTestPart'
import { AdminContentMonitorPage } from '../AdminContentMonitorPage'
import { TermChips } from './TermChips'

const open = (admin: Partial<QichuanApi['admin']> = {}) =>
  openTestPage(<AdminContentMonitorPage />, { replace: { admin } })

const add = async (page: Awaited<ReturnType<typeof open>>, term: string) => {
  await page.type('新增词条', term)
  await page.press('Enter')
}

it('saves a list of one level, and brings the built-in one back', async () => {
  const page = await open()
  await page.click('查看/编辑「伪造」的词条')
  const drawer = () => page.find('[role=dialog]').textContent
  expect(drawer()).toContain('词条编辑 · 伪造（硬拦档）')
  expect(page.find('保存词条').matches(':disabled')).toBe(true)
  expect(page.find('恢复默认').title).toContain('未自定义过')

  await add(page, '甲+乙')
  await add(page, '乙 + 甲')
  expect(drawer()).toContain('词条「乙 + 甲」已在列表中（第 4 条）')
  await page.click('删除词条「假钞」')
  await page.click('保存词条')
  expect(page.toasts()).toEqual(['已保存「伪造」词条（共 3 条），立即生效'])
  expect(drawer()).toContain('已自定义')
  expect(drawer()).not.toContain('有未保存的修改')

  await page.press('Escape')
  // Only one of the two lists of this name has changed.
  expect(page.element.querySelectorAll('.qc-guard .qc-chip')).toHaveLength(1)
  await page.click('查看/编辑「伪造」的词条')
  await page.click('恢复默认')
  await page.click('恢复默认')
  expect(page.toasts()).toContain('「伪造」已恢复为内置默认词条')
  expect(page.has('删除词条「假钞」')).toBe(true)
})

it('keeps what was edited when the backend refuses it, and asks before it goes', async () => {
  const message = '第 4 条「ab」与第 3 条重复'
  const answer = laterAnswer<Blocklist>()
  const page = await open({ updateModerationBlocklistCategory: () => answer.promise })
  await page.click('查看/编辑「伪造」的词条')
  await add(page, 'Ab')
  await page.click('保存词条')
  await page.press('Escape')
  const refusal = createApiError({ code: 'INVALID_BLOCKLIST_ENTRIES', message, status: 400 })
  await page.perform(() => answer.reject(refusal))
  expect(page.find('[role=alert]').textContent).toBe(message)
  await page.press('Escape')
  expect(page.find('[role=dialog]').textContent).toContain('放弃未保存的修改？')
  await page.click('取消')
  expect(page.has('删除词条「Ab」')).toBe(true)
  await page.press('Escape')
  await page.click('放弃')
  await page.click('查看/编辑「伪造」的词条')
  expect(page.has('删除词条「Ab」')).toBe(false)
})

it('neither saves nor closes over a term that was typed and not added', async () => {
  const update = vi.fn<QichuanApi['admin']['updateModerationBlocklistCategory']>()
  const page = await open({ updateModerationBlocklistCategory: update })
  await page.click('查看/编辑「伪造」的词条')
  await page.type('新增词条', ' 代考 ')
  await page.click('保存词条')
  expect(page.find('[role=alert]').textContent).toContain('词条「代考」还没有添加')
  expect([document.activeElement, update.mock.calls]).toEqual([page.find('新增词条'), []])
  await page.press('Escape')
  expect(page.has('放弃')).toBe(true)
})

it('has unsaved terms there again after a sign-in that ran out, and given up ones no more', async () => {
  const page = await open()
  const comeBack = async () => {
    await page.show(null)
    // The sign-in page gives the page a new step of the browser's history.
    forgetViews()
    await page.show(<AdminContentMonitorPage />)
  }
  await page.click('查看/编辑「伪造」的词条')
  await add(page, '代考')
  await comeBack()
  expect(page.has('删除词条「代考」')).toBe(true)
  await page.press('Escape')
  await page.click('放弃')
  await comeBack()
  await page.click('查看/编辑「伪造」的词条')
  expect(page.has('删除词条「代考」')).toBe(false)
})

it('tells when the lists cannot be read, and still counts them', async () => {
  const read = vi.fn<QichuanApi['admin']['moderationBlocklist']>()
  read.mockRejectedValueOnce(createApiError({ code: 'SERVER_ERROR', message: '服务器开小差了' }))
  read.mockResolvedValue({ categories: [] })
  const page = await open({ moderationBlocklist: read })
  expect(page.text()).toContain('词条清单加载失败：服务器开小差了')
  expect(page.text()).toContain('伪造 · 3 词条')
  expect(page.has('查看/编辑「伪造」的词条')).toBe(false)
  await page.click('重试')
  expect(page.text()).not.toContain('词条清单加载失败')
})

it('draws a long list to its end', async () => {
  const entries = Array.from({ length: 300 }, (_, index) => `词${index}`)
  const part = await openTestPart(<TermChips entries={entries} onRemove={() => {}} />, {})
  await part.until(() => part.has('删除词条「词299」'))
})
