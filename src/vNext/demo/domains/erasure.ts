import type { ErasureRequest, ErasureStatus } from '../../core/api/types'
import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'
import { DAY_MS } from '../engine/days'
import { refusal } from '../engine/errors'
import { randomUuid } from '../engine/ids'
import { compareNewestFirst, pageById } from '../engine/paging'
import { DEMO_ERASURE_POLICY } from '../shared/constants'

interface StoredRequest {
  request: ErasureRequest
  /** Proves to a signed-out user that the request was theirs. */
  readonly receiptToken: string
}

const CANCELLABLE: readonly ErasureStatus[] = ['pending', 'assigned', 'cancelled']
const CLAIMABLE: readonly ErasureStatus[] = ['pending', 'assigned', 'erasing', 'failed']
const EXECUTABLE: readonly ErasureStatus[] = ['assigned', 'erasing', 'failed', 'completed']
const SETTLED: readonly ErasureStatus[] = ['completed', 'cancelled']

const MAX_DUE_DAYS = 30

const notFound = (message = '注销申请不存在') => refusal(404, 'ERASURE_NOT_FOUND', message)
const stateConflict = (message: string) => refusal(409, 'ERASURE_STATE_CONFLICT', message)

/** Requests to erase an account: the user's side and the administrators' queue. */
export function createErasureDomain(context: DemoContext) {
  const { state, clock, nowText, read, write, adminRead, writeOnce } = context
  const stored = new Map<string, StoredRequest>()
  const policy = DEMO_ERASURE_POLICY

  const requests = () => Array.from(stored.values(), ({ request }) => request)
  const ownRequests = () => requests().filter(({ userId }) => userId === state.me.id)

  function change(entry: StoredRequest, changes: Partial<ErasureRequest>) {
    entry.request = { ...entry.request, ...changes, updatedAt: nowText() }
    return { request: entry.request }
  }

  return {
    accountErasure: {
      get: () => read(() => ({ request: ownRequests().at(-1) ?? null, policy })),

      request: (input, key) =>
        writeOnce('account.erasure.request', key, input, () => {
          if (input.acknowledgeRetention !== true) {
            throw refusal(400, 'ERASURE_CONFIRMATION_REQUIRED', '请先确认删除与保留范围')
          }
          if (!input.currentPassword) throw refusal(400, 'WRONG_PASSWORD', '请输入当前密码')
          if (state.me.role !== 'user') throw refusal(409, 'ERASURE_STAFF_ACCOUNT', '请先移除管理权限')
          if (ownRequests().some(({ status }) => !SETTLED.includes(status))) {
            throw refusal(409, 'ERASURE_ALREADY_REQUESTED', '已有待处理的注销申请')
          }
          const now = nowText()
          const request: ErasureRequest = {
            id: randomUuid(),
            userId: state.me.id,
            status: 'pending',
            identityVerifiedAt: now,
            ownerUserId: null,
            dueAt: null,
            createdAt: now,
            updatedAt: now,
            completedAt: null,
            lastError: null,
          }
          const receiptToken = randomUuid() + randomUuid()
          stored.set(request.id, { request, receiptToken })
          return { request, receiptToken, policy }
        }),

      cancel: requestId =>
        write(() => {
          const entry = stored.get(requestId)
          if (!entry || entry.request.userId !== state.me.id) throw notFound()
          if (!CANCELLABLE.includes(entry.request.status)) throw stateConflict('申请已经开始执行')
          return change(entry, { status: 'cancelled' })
        }),

      receipt: ({ requestId, receiptToken }) =>
        read(() => {
          const entry = stored.get(requestId)
          if (!entry || entry.receiptToken !== receiptToken) throw notFound('注销回执不存在')
          return { request: entry.request, policy }
        }),
    },

    admin: {
      listAccountErasure: query =>
        adminRead(() => {
          const listed = requests()
            .filter(({ status }) => !query?.status || status === query.status)
            .sort(compareNewestFirst)
          if (query?.cursor && !listed.some(({ id }) => id === query.cursor)) {
            throw refusal(400, 'INVALID_CURSOR', '分页游标无效')
          }
          return pageById(listed, query)
        }),

      claimAccountErasure: (requestId, input) =>
        adminRead(() => {
          const dueIn = Date.parse(input.dueAt) - clock.now()
          if (!(dueIn >= 0 && dueIn <= MAX_DUE_DAYS * DAY_MS)) {
            throw refusal(400, 'ERASURE_DUE_INVALID', `处理目标日期需在未来${MAX_DUE_DAYS}天内`)
          }
          const entry = stored.get(requestId)
          if (!entry) throw notFound()
          const { status, ownerUserId } = entry.request
          if (!CLAIMABLE.includes(status)) throw stateConflict('当前申请不可领取')
          if (ownerUserId !== null && ownerUserId !== state.me.id && input.takeover !== true) {
            throw refusal(409, 'ERASURE_ALREADY_ASSIGNED', '此申请已有负责人')
          }
          return change(entry, {
            status: status === 'pending' ? 'assigned' : status,
            ownerUserId: state.me.id,
            dueAt: new Date(input.dueAt).toISOString(),
          })
        }),

      executeAccountErasure: (requestId, input) =>
        adminRead(() => {
          const noteLength = Array.from(input.note.trim()).length
          if (input.confirmationId !== requestId || noteLength < 4 || noteLength > 500) {
            throw refusal(400, 'ERASURE_CONFIRMATION_REQUIRED', '请确认编号并填写4–500字说明')
          }
          const entry = stored.get(requestId)
          if (!entry) throw notFound()
          if (entry.request.ownerUserId !== state.me.id) {
            throw refusal(403, 'ERASURE_NOT_ASSIGNED', '请先领取申请')
          }
          if (!EXECUTABLE.includes(entry.request.status)) throw stateConflict('当前申请不能执行')
          return change(entry, { status: 'completed', completedAt: nowText(), lastError: null })
        }),
    },
  } satisfies ApiPart
}
