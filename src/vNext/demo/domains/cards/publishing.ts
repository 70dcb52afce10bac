import type { OwnPublishRequest, PublishRequest } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { notFoundError, refusal } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import type { StoredCard } from '../../state/types'
import { playerRef } from './records'

const ownView = ({ id, status, note, createdAt, handledAt }: PublishRequest): OwnPublishRequest => ({
  id,
  status,
  note,
  createdAt,
  handledAt,
})

/** Hands a script to the reviewers as it is now. */
export function openRequest({ state, userId, nowText }: DemoContext, card: StoredCard): OwnPublishRequest {
  const { roleplay } = state
  const { id, name, type, wordCount, status, scriptText, firstMes, intro, tags, scenario } = card
  const isWaiting = (request: PublishRequest) => request.content?.id === id && request.status === 'pending'
  if (type !== 'script') throw refusal(400, 'ROLEPLAY_ONLY_SCRIPT_PUBLISH', '只有剧本可以申请上架')
  if (roleplay.publishRequests.some(isWaiting)) {
    throw refusal(409, 'ROLEPLAY_REQUEST_PENDING', '已有申请在复核中，请等结果')
  }
  const request: PublishRequest = {
    id: randomUuid(),
    userId,
    status: 'pending',
    note: null,
    createdAt: nowText(),
    handledAt: null,
    review: { action: 'pass', fields: [] },
    user: playerRef(userId),
    content: { id, name, type, wordCount, status },
    scriptText,
    firstMes,
    intro,
    tags: [...tags],
    scenario,
    lore: [],
  }
  roleplay.publishRequests = [request, ...roleplay.publishRequests]
  card.publishRequest = ownView(request)
  return card.publishRequest
}

interface Decision {
  status: Exclude<PublishRequest['status'], 'pending'>
  note: string | null
  /** What someone hears who comes too late. */
  tooLate: string
}

/** Ends a request for good, once; the script's owner sees the outcome on the card. */
export function settleRequest(
  { state, nowText }: DemoContext,
  request: PublishRequest | undefined,
  { status, note, tooLate }: Decision,
): { request: PublishRequest; summary: OwnPublishRequest; card: StoredCard | undefined } {
  if (!request) throw notFoundError('申请')
  if (request.status !== 'pending') throw refusal(409, 'ROLEPLAY_REQUEST_SETTLED', tooLate)
  Object.assign(request, { status, note, handledAt: nowText() })
  const summary = ownView(request)
  const card = state.roleplay.cards.find(({ id }) => id === request.content?.id)
  if (card) card.publishRequest = summary
  return { request, summary, card }
}
