import type { DocJobMode } from '../../../core/api/types'
import { acceptsLocalData } from '../../../core/storage/caches'
import { unfinishedStorage } from '../../../core/storage/safe'
import { readRecord } from '../../../shell/kit/data/submissionKey'

// What is to be done with a document, until a job for it is accepted: the next page must ask in the same words, or a
// job whose answer was lost would be ordered anew.

interface WishedJob {
  /** The answer that it belongs to. */
  readonly msgId: string
  readonly mode: DocJobMode
}

const wishesKey = (userId: string) => `qc.vnext.chat.docwishes.${userId}`
const nameOf = ({ msgId, mode }: WishedJob) => `${mode} ${msgId}`

export function readDocWish(userId: string, job: WishedJob): string | null {
  const wish = readRecord(wishesKey(userId))[nameOf(job)]
  return typeof wish === 'string' ? wish : null
}

/** Null removes it. */
export function writeDocWish(userId: string, job: WishedJob, wish: string | null): void {
  if (!acceptsLocalData(userId)) return
  const { [nameOf(job)]: _before, ...others } = readRecord(wishesKey(userId))
  unfinishedStorage.setJson(wishesKey(userId), wish === null ? others : { ...others, [nameOf(job)]: wish })
}
