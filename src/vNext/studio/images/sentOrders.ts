import { makeIdempotencyKey, sha256Fingerprint } from '../../core/idempotency'
import { tabStorage } from '../../core/storage/safe'
import { readRecord } from '../../shell/kit/data/submissionKey'
import { listGenerationTasks } from '../../shell/kit/inbox'
import { imageDraftKey } from './imageDraft'
import type { ImageOrder } from './imageOrder'

/** The last order that went out, until its pictures are there. */
export interface SentOrder {
  /** Its idempotency key, and the name of its generation. */
  readonly key: string
  readonly fingerprint: string
  /** The description as it stood in the field. */
  readonly typedPrompt: string
  /** All that was ordered, with the pictures told by their length alone. */
  readonly outline: string
}

/**
 * The same request gets the same key until its outcome is known, so that pressing again after a hang is not paid
 * twice; after a reload of the page, while it may still run.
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
    const { key, fingerprint, typedPrompt, outline } = readRecord(storageKey)
    if (typeof key !== 'string' || typeof fingerprint !== 'string') return null
    return { key, fingerprint, typedPrompt: String(typedPrompt), outline: String(outline) }
  }
  const mayRun = ({ key }: SentOrder) => listGenerationTasks(userId).some(({ id }) => id === key)
  const latest = () => pending ?? readStored()

  return {
    async keyFor(order) {
      const fingerprint = await sha256Fingerprint(JSON.stringify(order.body))
      const stored = pending ? null : readStored()
      if (stored && mayRun(stored)) pending = stored
      if (pending?.fingerprint !== fingerprint) {
        const { typedPrompt } = order
        pending = { key: makeIdempotencyKey('imggen'), fingerprint, typedPrompt, outline: outlineOf(order) }
      }
      tabStorage.setJson(storageKey, pending)
      return pending.key
    },
    latest,
    isLatest: order => latest()?.outline === outlineOf(order),
    close() {
      // Its page may have been closed meanwhile: then it is known from the storage alone.
      const order = latest()
      if (!order) return
      pending = { ...order, fingerprint: '', outline: '' }
      tabStorage.setJson(storageKey, pending)
    },
    rest() {
      pending = null
    },
    drop() {
      pending = null
      tabStorage.remove(storageKey)
    },
  }
}

const outlineOf = ({ body: { images = [], ...body } }: ImageOrder): string =>
  JSON.stringify([body, ...images.map(({ purpose, dataUrl }) => [purpose, dataUrl.length])])
