import type { ChatItem } from '../../core/api/types'
import { randomUuid } from '../../core/idempotency'
import type { HandedBack } from '../state/chatState'
import type { RetryDraft, Taken } from './composerState'

/** A question that was sent, as the composer held it. */
export function takenOf({ request, isRefused }: HandedBack, items: readonly ChatItem[]): Taken {
  const { content, images = [], files = [], webSearch = 'off' } = request
  const { retryOfMessageId, retryImageIndexes, retryFileIndexes } = request
  const failed = items.find(({ serverId, status }) => serverId === retryOfMessageId && status === 'failed')
  return {
    draft: content,
    ...(!isRefused && { webSearch: webSearch === true ? 'on' : webSearch }),
    attachments: images.map(({ dataUrl }) => ({ id: randomUuid(), dataUrl })),
    docs: files.map(file => ({
      ...file,
      id: randomUuid(),
      kind: file.type === 'link' ? 'link' : 'file',
      chars: file.text.length,
    })),
    retryDraft: failed ? retryDraftOf(failed, retryImageIndexes, retryFileIndexes) : null,
  }
}

/** A failed question to be asked again in its place, with what is kept of its pictures and files; else with all. */
export function retryDraftOf(
  { serverId, requestId, images = [], files = [] }: ChatItem,
  imageIndexes: readonly number[] = [...images.keys()],
  fileIndexes: readonly number[] = [...files.keys()],
): RetryDraft | null {
  const keptOf = <T>(list: readonly T[], indexes: readonly number[]) =>
    [...list.entries()].flatMap(([index, item]) => (indexes.includes(index) ? { item, index } : []))
  if (!serverId || !requestId) return null
  return {
    messageId: serverId,
    expectedRequestId: requestId,
    images: keptOf(images, imageIndexes),
    files: keptOf(files, fileIndexes),
  }
}
