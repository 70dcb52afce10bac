// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { AuditQuery } from '../../../core/api/types'
import { openTestPage } from '../../../testing/openTestPage'
import { auditEntry } from '../../../testing/records/safety'
import { AdminAuditPage } from './AdminAuditPage'

const cellsOf = (element: HTMLElement) =>
  [...element.querySelectorAll('tbody tr')].map(row =>
    [...row.children].map(cell => cell.textContent).slice(1),
  )

it('names who did what, and shows as it came what it has no name for', async () => {
  const items = [
    auditEntry({ id: 'a', metadata: null, targetId: 'u-1', ipAddress: null }),
    auditEntry({
      id: 'b',
      action: 'of.tomorrow',
      actor: null,
      targetType: null,
      targetId: null,
      metadata: {},
    }),
  ]
  const auditLogs = async () => ({ items, nextCursor: null })
  const page = await openTestPage(<AdminAuditPage />, { replace: { admin: { auditLogs } } })
  await page.until('of.tomorrow')
  expect(cellsOf(page.element)).toEqual([
    [items[0]?.actor?.email, '模型改名model.rename', 'user/u-1', '—', '—'],
    ['系统', 'of.tomorrow', '—', '—', '203.0.113.24'],
  ])
})

it('asks for one kind of action, and shows all details of an entry', async () => {
  const auditLogs = vi.fn(async (query: AuditQuery = {}) => ({
    items: [auditEntry({ action: query.action ?? 'user.disabled', metadata: { reason: '共用账号' } })],
    nextCursor: null,
  }))
  const page = await openTestPage(<AdminAuditPage />, { replace: { admin: { auditLogs } } })
  await page.type('按动作筛选', 'wallet.adjust')
  await page.until('调账wallet.adjust')
  expect(auditLogs.mock.lastCall?.[0]).toMatchObject({ action: 'wallet.adjust' })
  await page.click('完整详情')
  expect(page.find('pre').textContent).toBe('{\n  "reason": "共用账号"\n}')
})
