import { makeIdempotencyKey, sha256Fingerprint } from '../../core/idempotency'
import { acceptsLocalData } from '../../core/storage/caches'
import { unfinishedStorage } from '../../core/storage/safe'
import { readRecord } from '../../shell/kit/data/submissionKey'
import { listGenerationTasks } from '../../shell/kit/inbox'
import { imageDraftKey } from './imageDraft'
import { type ImageOrder, orderedContent } from './imageOrder'

/** The last order that went out, until its pictures are there. */
export interface SentOrder {
  /** Its idempotency key, and the name of its generation. */
  readonly key: string
  readonly fingerprint: string
  /** What the form held, as `orderedContent` tells it. */
  readonly content: string
  /** All that was ordered, with the pictures told by their length alone. */
  readonly outline: string
}

/**
 * The same request gets the same key until its outcome is known, so that pressing again after a hang is not paid
 * twice; on the next page, while it may still run.
 */
export interface SentOrders {
  keyFor(order: ImageOrder): Promise<string>
  latest(): SentOrder | null
  /** Whether asking for this would only ask what became of the last order. */
  isLatest(order: ImageOrder): boolean
  /** Its pictures may still come, but it must not be asked for again under its key. */
  close(): void
  /** From here on only a request that may still run keeps its key. */
  rest(): void
  drop(): void
}

export function createSentOrders(userId: string): SentOrders {
  const storageKey = `${imageDraftKey(userId)}.sent`
  let pending: SentOrder | null = null

  function readStored(): SentOrder | null {
    const { key, fingerprint, content, outline } = readRecord(storageKey)
    if (typeof key !== 'string' || typeof fingerprint !== 'string') return null
    return { key, fingerprint, content: String(content), outline: String(outline) }
  }
  const mayRun = ({ key }: SentOrder) => listGenerationTasks(userId).some(({ id }) => id === key)
  const latest = () => pending ?? readStored()
  // An answer may come after its user has signed out.
  const keep = (order: SentOrder) => acceptsLocalData(userId) && unfinishedStorage.setJson(storageKey, order)

  return {
    async keyFor(order) {
      const fingerprint = await sha256Fingerprint(JSON.stringify(order.body))
      const stored = pending ? null : readStored()
      if (stored && mayRun(stored)) pending = stored
      if (pending?.fingerprint !== fingerprint) {
        pending = {
          key: makeIdempotencyKey('imggen'),
          fingerprint,
          content: orderedContent(order),
          outline: outlineOf(order),
        }
      }
      keep(pending)
      return pending.key
    },
    latest,
    isLatest: order => latest()?.outline === outlineOf(order),
    close() {
      // Its page may have been closed meanwhile: then it is known from the storage alone.
      const order = latest()
      if (!order) return
      pending = { ...order, fingerprint: '', outline: '' }
      keep(pending)
    },
    rest() {
      pending = null
    },
    drop() {
      pending = null
      unfinishedStorage.remove(storageKey)
    },
  }
}

const outlineOf = ({ body: { images = [], ...body } }: ImageOrder): string =>
  JSON.stringify([body, ...images.map(({ purpose, dataUrl }) => [purpose, dataUrl.length])])
