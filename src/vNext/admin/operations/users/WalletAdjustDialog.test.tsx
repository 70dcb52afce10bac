// @vitest-environment jsdom
import { expect, it, type Mock, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { LedgerEntry } from '../../../core/api/types'
import { createApiError } from '../../../core/errors'
import { leavePage } from '../../../shell/kit/routing/leaveGuard'
import { laterAnswer, openTestPart } from '../../../testing/openTestPart'
import { adminUser } from '../../../testing/records/people'
import { WalletAdjustDialog } from './WalletAdjustDialog'

const lostAnswer = createApiError({ code: 'NETWORK_ERROR', message: '网络连接失败' })
const entry = { id: 'entry-1' } as LedgerEntry

type AdjustWallet = QichuanApi['admin']['adjustWallet']

async function open(answer: (adjustWallet: Mock<AdjustWallet>) => void) {
  const adjustWallet = vi.fn<AdjustWallet>()
  answer(adjustWallet)
  const onClose = vi.fn()
  const onDone = vi.fn()
  const dialog = (
    <WalletAdjustDialog
      user={adminUser()}
      isDoubtful={false}
      onUnconfirmed={vi.fn()}
      onClose={onClose}
      onDone={onDone}
    />
  )
  const page = await openTestPart(dialog, { admin: { adjustWallet } })
  await page.type('调整金额（元）', '-5.5')
  await page.type('原因（必填，写入审计）', '误充追回')
  return { page, onClose, onDone, adjustWallet }
}

it('resends the same adjustment with its key, another one only on the balance that was seen', async () => {
  const { page, onDone, adjustWallet } = await open(send =>
    send.mockRejectedValueOnce(lostAnswer).mockRejectedValueOnce(lostAnswer).mockResolvedValue(entry),
  )
  await page.click('确认调账')
  expect(page.has('[role=alert]')).toBe(true)
  await page.click('确认调账')
  await page.type('原因（必填，写入审计）', '误充追回！')
  expect(page.has('[role=alert]')).toBe(false)
  await page.click('确认调账')
  expect(onDone).toHaveBeenCalledExactlyOnceWith(entry)
  const [first, second, [other, otherKey] = []] = adjustWallet.mock.calls
  expect(second).toEqual(first)
  expect(otherKey).not.toBe(first?.[1])
  expect([first?.[0], other]).toMatchObject([
    { amountMicrounits: -5_500_000 },
    { expectedCurrentMicrounits: adminUser().wallet.availableMicrounits },
  ])
  expect(first?.[0]).not.toHaveProperty('expectedCurrentMicrounits')
})

it('has the list renewed when the balance moved, or may have been changed by a lost request', async () => {
  const conflict = createApiError({ code: 'CONFLICT', message: '冲突', status: 409 })
  const moved = await open(send => send.mockRejectedValue(conflict))
  await moved.page.click('确认调账')
  expect(moved.onDone).toHaveBeenCalledExactlyOnceWith(null)
  expect(moved.page.toasts()).toEqual(['该用户余额刚发生变化，已刷新列表，请按最新余额重新设定'])
  await moved.page.close()

  const lost = await open(send => send.mockRejectedValue(lostAnswer))
  await lost.page.click('确认调账')
  await lost.page.click('取消')
  expect(lost.onDone).toHaveBeenCalledExactlyOnceWith(null)
  expect(lost.onClose).not.toHaveBeenCalled()
})

it('cannot be left, nor its input be discarded, while the adjustment is on its way', async () => {
  const answer = laterAnswer<LedgerEntry>()
  const { page, onDone } = await open(send => send.mockReturnValue(answer.promise))
  const go = vi.fn()
  await page.click('确认调账')
  await page.perform(() => leavePage(go))
  expect([go.mock.calls.length, page.has('放弃未保存的修改？')]).toEqual([0, false])
  await page.perform(() => answer.resolve(entry))
  expect(onDone).toHaveBeenCalledExactlyOnceWith(entry)
})
