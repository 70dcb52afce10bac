// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { AdminErasureQuery, ErasureClaim, ErasureRequest, Page } from '../../../core/api/types'
import { demoAuthResult, demoUser } from '../../../core/demo/session'
import { createApiError, createNetworkError } from '../../../core/errors'
import { laterAnswer } from '../../../testing/laterAnswer'
import { openTestPage } from '../../../testing/openTestPage'
import { erasureRequest } from '../../../testing/records/people'
import { AdminAccountErasurePage } from './AdminAccountErasurePage'

const PENDING = erasureRequest({ id: 'e-1' })
const MINE = erasureRequest({ id: 'e-1', status: 'assigned', ownerUserId: demoUser.id })

async function open(requests: ErasureRequest[] = [PENDING]) {
  const operations = {
    listAccountErasure: vi.fn(
      async (_?: AdminErasureQuery): Promise<Page<ErasureRequest>> => ({ items: requests, nextCursor: null }),
    ),
    claimAccountErasure: vi.fn(async (_: string, { dueAt }: ErasureClaim) => ({
      request: { ...MINE, dueAt },
    })),
    executeAccountErasure: vi.fn(async () => ({
      request: { ...MINE, status: 'failed' as const, lastError: '2 个文件未清理' },
    })),
  }
  const page = await openTestPage(<AdminAccountErasurePage />, { replace: { admin: operations } })
  await page.until('申请编号')
  return { page, ...operations }
}

const isDisabled = (button: HTMLElement) => button.matches(':disabled')

it('leads from a new request to its erasure, and tells what could not be erased', async () => {
  const { page, claimAccountErasure, executeAccountErasure, listAccountErasure } = await open()
  await page.click('查看与处理')
  expect(page.has('核对删除范围')).toBe(false)
  await page.click('领取申请')
  expect(claimAccountErasure.mock.lastCall).toEqual(['e-1', { dueAt: expect.stringMatching(/:00\.000Z$/) }])

  await page.click('核对删除范围')
  expect(page.text()).toContain('仍会保留')
  await page.type('输入完整申请编号确认', 'e-1 ')
  await page.type('处理说明（4–500字）', ' 本人确认 ')
  expect(isDisabled(page.find('确认执行注销'))).toBe(true)
  await page.type('输入完整申请编号确认', 'e-1')
  await page.click('确认执行注销')
  expect(executeAccountErasure.mock.lastCall).toEqual(['e-1', { confirmationId: 'e-1', note: '本人确认' }])

  expect(page.find('.qc-banner').textContent).toBe('2 个文件未清理')
  await page.click('核对并重试清理')
  expect(page.find('输入完整申请编号确认')).toHaveProperty('value', '')
  expect(page.find('处理说明（4–500字）')).toHaveProperty('value', ' 本人确认 ')
  expect(listAccountErasure).toHaveBeenCalledOnce()
})

it('takes a request from somebody else only when that is said', async () => {
  const { page, claimAccountErasure } = await open([{ ...MINE, ownerUserId: 'admin-7', dueAt: null }])
  await page.click('查看与处理')
  expect(page.has('核对删除范围')).toBe(false)
  expect(isDisabled(page.find('领取申请'))).toBe(true)
  await page.click('确认接替当前负责人')
  await page.click('领取申请')
  expect(claimAccountErasure.mock.lastCall?.[1]).toMatchObject({ takeover: true })
  expect(page.has('更新处理日期')).toBe(true)
})

it('keeps what was typed when a step fails, and sends no date that has passed', async () => {
  const { page, claimAccountErasure } = await open([{ ...MINE, dueAt: '2026-01-01T00:00:00Z' }])
  await page.click('查看与处理')
  await page.click('更新处理日期')
  expect(page.text()).toContain('处理目标日期需在未来30天内')
  expect(claimAccountErasure).not.toHaveBeenCalled()

  page.replace({
    admin: {
      executeAccountErasure: async () => {
        throw createApiError({ code: 'ERASURE_STATE_CONFLICT', message: '当前申请不能执行', status: 409 })
      },
    },
  })
  await page.click('核对删除范围')
  await page.type('输入完整申请编号确认', 'e-1')
  await page.type('处理说明（4–500字）', '本人确认')
  await page.click('确认执行注销')
  expect(page.text()).toContain('当前申请不能执行')
  expect(page.find('输入完整申请编号确认')).toHaveProperty('value', 'e-1')
})

it('takes no step a second time before it shows what has become of the first', async () => {
  const { page, executeAccountErasure, listAccountErasure } = await open([MINE])
  await page.type('申请状态', 'assigned')
  await page.click('查看与处理')
  await page.click('核对删除范围')
  await page.type('输入完整申请编号确认', 'e-1')
  await page.type('处理说明（4–500字）', '本人确认')
  executeAccountErasure.mockRejectedValue(createNetworkError())
  listAccountErasure.mockRejectedValueOnce(createNetworkError())
  await page.click('确认执行注销')
  expect(page.find('.qc-erasures-error').textContent).toContain('可能已经生效')
  expect(isDisabled(page.find('确认执行注销'))).toBe(true)
  await page.click('刷新')
  expect(isDisabled(page.find('确认执行注销'))).toBe(false)

  // Erasing takes longer than a gateway waits. The request is no longer one of those that were asked for, and others
  // have come since.
  listAccountErasure.mockImplementation(async ({ status, cursor } = {}) => {
    if (status) return { items: [], nextCursor: null }
    return cursor
      ? { items: [{ ...MINE, status: 'erasing' }], nextCursor: null }
      : { items: [erasureRequest({ id: 'e-2' })], nextCursor: 'e-2' }
  })
  await page.click('确认执行注销')
  expect(page.find('.qc-erasures-entry .qc-chip').textContent).toBe('正在清理')
  await page.click('核对并重试清理')
  expect(page.find('输入完整申请编号确认')).toHaveProperty('value', '')
  expect(page.find('处理说明（4–500字）')).toHaveProperty('value', '本人确认')
})

it('opens a request again whose page went away with the sign-in, with all that was typed', async () => {
  const { page } = await open([erasureRequest({ id: 'e-2' }), MINE])
  await page.click('[aria-label="注销申请 e-1"] button')
  await page.click('核对删除范围')
  await page.type('输入完整申请编号确认', 'e-1')
  await page.type('处理说明（4–500字）', '本人确认')
  await page.perform(() => page.session.clear())
  await page.perform(() => page.session.save(demoAuthResult))
  expect(page.find('输入完整申请编号确认')).toHaveProperty('value', 'e-1')
  expect(isDisabled(page.find('确认执行注销'))).toBe(false)

  // Put aside by its own user, it begins anew.
  await page.click('收起')
  await page.click('[aria-label="注销申请 e-1"] button')
  await page.click('核对删除范围')
  expect(page.find('处理说明（4–500字）')).toHaveProperty('value', '')
})

it('drops a list that was asked for before a request was claimed', async () => {
  const { page, listAccountErasure } = await open()
  await page.click('查看与处理')
  const old = laterAnswer<Page<ErasureRequest>>()
  listAccountErasure.mockReturnValueOnce(old.promise)
  await page.click('刷新')
  await page.click('领取申请')
  await page.perform(() => old.resolve({ items: [PENDING], nextCursor: null }))
  expect(page.find('.qc-erasures-entry .qc-chip').textContent).toBe('已领取')
})

it('offers nothing to do with the requests of a filter that has been left', async () => {
  const { page, listAccountErasure } = await open()
  listAccountErasure.mockRejectedValueOnce(
    createApiError({ code: 'NETWORK_ERROR', message: '网络连接失败', status: 0 }),
  )
  await page.type('申请状态', 'failed')
  expect(page.text()).toContain('网络连接失败')
  expect(isDisabled(page.find('查看与处理'))).toBe(true)
  await page.click('刷新')
  expect(listAccountErasure.mock.lastCall?.[0]).toMatchObject({ status: 'failed' })
  expect(isDisabled(page.find('查看与处理'))).toBe(false)
})

it('asks the backend for nothing when an operator comes by', async () => {
  const listAccountErasure = vi.fn()
  const page = await openTestPage(<AdminAccountErasurePage />, {
    role: 'operator',
    replace: { admin: { listAccountErasure } },
  })
  expect(page.text()).toContain('仅管理员可处理注销申请')
  expect(listAccountErasure).not.toHaveBeenCalled()
})
