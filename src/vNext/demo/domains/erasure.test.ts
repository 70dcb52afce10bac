import { expect, test } from 'vitest'
import type { MockScenarioId } from '../../core/demo/scenarios'
import { createStillClock } from '../engine/clock'
import { DAY_MS } from '../engine/days'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'

/** A client whose user may be erased: the demo's own one is an administrator. */
function open() {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  state.me = { ...state.me, role: 'user' }
  let scenario: MockScenarioId = 'normal'
  const api = createMockQichuanApi({ getScenario: () => scenario, clock, state })
  let keys = 0
  return {
    api,
    state,
    setScenario: (next: MockScenarioId) => {
      scenario = next
    },
    request: () =>
      api.accountErasure.request({ currentPassword: 'x', acknowledgeRetention: true }, `key-${keys++}`),
    inDays: (days: number, minutes = 0) =>
      new Date(clock.now() + days * DAY_MS + minutes * 60_000).toISOString(),
  }
}

const refused = (code: string, status: number, message: string) => ({
  code,
  status,
  message,
  retryable: false,
})

test('a request is refused without consent, then without password, then for staff', async () => {
  const { api, state } = open()
  state.me = { ...state.me, role: 'admin' }
  const request = (input: object) =>
    api.accountErasure.request({ currentPassword: '', acknowledgeRetention: true, ...input }, 'key')
  await expect(request({ acknowledgeRetention: undefined })).rejects.toEqual(
    refused('ERASURE_CONFIRMATION_REQUIRED', 400, '请先确认删除与保留范围'),
  )
  await expect(request({})).rejects.toEqual(refused('WRONG_PASSWORD', 400, '请输入当前密码'))
  await expect(request({ currentPassword: 'x' })).rejects.toEqual(
    refused('ERASURE_STAFF_ACCOUNT', 409, '请先移除管理权限'),
  )
})

test('one request at a time; after cancelling, a new one takes its place', async () => {
  const { api, request } = open()
  const first = await request()
  await expect(request()).rejects.toEqual(refused('ERASURE_ALREADY_REQUESTED', 409, '已有待处理的注销申请'))
  await api.accountErasure.cancel(first.request.id)
  const second = await request()
  expect((await api.accountErasure.get()).request?.id).toBe(second.request.id)
})

test('a receipt needs its own token', async () => {
  const { api, request } = open()
  const { request: made, receiptToken } = await request()
  expect(receiptToken).toHaveLength(72)
  expect((await api.accountErasure.receipt({ requestId: made.id, receiptToken })).request).toEqual(made)
  for (const wrong of [
    { requestId: made.id, receiptToken: 'x' },
    { requestId: 'x', receiptToken },
  ]) {
    await expect(api.accountErasure.receipt(wrong)).rejects.toEqual(
      refused('ERASURE_NOT_FOUND', 404, '注销回执不存在'),
    )
  }
})

test('an administrator claims and carries out a request, which then cannot be cancelled', async () => {
  const { api, state, request, inDays } = open()
  const { id } = (await request()).request
  const owner = state.me
  state.me = { ...owner, id: 'first-admin', role: 'admin' }
  const dueError = refused('ERASURE_DUE_INVALID', 400, '处理目标日期需在未来30天内')
  for (const dueAt of [inDays(30, 1), inDays(0, -1), 'soon']) {
    await expect(api.admin.claimAccountErasure('missing', { dueAt })).rejects.toEqual(dueError)
  }

  const execution = { confirmationId: id, note: ' 😀😀😀😀 ' }
  await expect(api.admin.executeAccountErasure(id, { ...execution, note: ' 三个字 ' })).rejects.toEqual(
    refused('ERASURE_CONFIRMATION_REQUIRED', 400, '请确认编号并填写4–500字说明'),
  )
  await expect(api.admin.executeAccountErasure(id, execution)).rejects.toEqual(
    refused('ERASURE_NOT_ASSIGNED', 403, '请先领取申请'),
  )

  const dueAt = inDays(30, -1)
  expect((await api.admin.claimAccountErasure(id, { dueAt })).request).toMatchObject({
    status: 'assigned',
    dueAt,
  })
  state.me = { ...state.me, id: 'second-admin' }
  await expect(api.admin.claimAccountErasure(id, { dueAt })).rejects.toEqual(
    refused('ERASURE_ALREADY_ASSIGNED', 409, '此申请已有负责人'),
  )
  expect((await api.admin.claimAccountErasure(id, { dueAt, takeover: true })).request).toMatchObject({
    status: 'assigned',
    ownerUserId: 'second-admin',
  })
  expect((await api.admin.executeAccountErasure(id, execution)).request.status).toBe('completed')

  state.me = owner
  await expect(api.accountErasure.cancel(id)).rejects.toEqual(
    refused('ERASURE_STATE_CONFLICT', 409, '申请已经开始执行'),
  )
})

test('the queue pages through one status and knows foreign cursors', async () => {
  const { api, state, request, setScenario } = open()
  const made: string[] = []
  for (let index = 0; index < 3; index++) {
    const { id } = (await request()).request
    await api.accountErasure.cancel(id)
    made.push(id)
  }
  const pending = (await request()).request.id
  state.me = { ...state.me, role: 'admin' }
  const query = { status: 'cancelled' as const, limit: 2 }
  const first = await api.admin.listAccountErasure(query)
  const second = await api.admin.listAccountErasure({ ...query, cursor: first.nextCursor ?? undefined })
  expect([...first.items, ...second.items].map(({ id }) => id)).toEqual(made.sort().reverse())
  expect(second.nextCursor).toBeNull()
  await expect(api.admin.listAccountErasure({ ...query, cursor: pending })).rejects.toEqual(
    refused('INVALID_CURSOR', 400, '分页游标无效'),
  )

  setScenario('forbidden')
  await expect(api.admin.listAccountErasure()).rejects.toMatchObject({ code: 'FORBIDDEN' })
  expect((await api.accountErasure.get()).request?.id).toBe(pending)
})
