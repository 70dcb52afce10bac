import { makeIdempotencyKey, sha256Fingerprint } from '../../core/idempotency'
import { recordOf } from '../../core/isRecord'
import { acceptsLocalData } from '../../core/storage/caches'
import { accountDataKey } from '../../core/storage/keys'
import { deviceStorage, unfinishedStorage } from '../../core/storage/safe'
import { readRecord } from '../../shell/kit/data/submissionKey'
import { IMAGE_TASK_EXPIRY_MS, listGenerationTasks } from '../../shell/kit/inbox'
import { isImageTaskFinished } from '../works/finishedImages'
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

interface RunningOrder extends Pick<SentOrder, 'key' | 'fingerprint'> {
  /** When it was sent first. */
  readonly at: number
}

/**
 * The same request gets the same key until its outcome is known, so that pressing again after a hang is not paid
 * twice; on the next page and after other requests, while it may still run. In other tabs that holds for what has lost
 * its answer: whoever orders the same there while all goes well wants it twice.
 */
export interface SentOrders {
  keyFor(order: ImageOrder): Promise<string>
  latest(): SentOrder | null
  /** Whether asking for this would only ask what became of the last order. */
  isLatest(order: ImageOrder): boolean
  /** No answer came. */
  lose(key: string): void
  /** Nothing will come of it: the next page asks anew. */
  end(key: string): void
  /** Its pictures may still come, but it must not be asked for again under its key. */
  close(): void
  /** From here on only a request that may still run keeps its key. */
  rest(): void
  drop(): void
}

export function createSentOrders(userId: string): SentOrders {
  const storageKey = `${imageDraftKey(userId)}.sent`
  const runningKey = `${imageDraftKey(userId)}.running`
  const lostKey = accountDataKey(userId, 'images.lost')
  let pending: SentOrder | null = null

  function readStored(): SentOrder | null {
    const { key, fingerprint, content, outline } = readRecord(storageKey)
    if (typeof key !== 'string' || typeof fingerprint !== 'string') return null
    return { key, fingerprint, content: String(content), outline: String(outline) }
  }
  const latest = () => pending ?? readStored()
  // An answer may come after its user has signed out.
  const keep = (order: SentOrder) => acceptsLocalData(userId) && unfinishedStorage.setJson(storageKey, order)

  /** The requests that may still run. An expired sign-in takes their tasks away, but not the pictures. */
  function stillRunning(stored: unknown): readonly RunningOrder[] {
    const { orders } = recordOf(stored)
    const tasks = listGenerationTasks(userId)
    const mayRun = ({ key, at }: RunningOrder) =>
      tasks.some(({ id }) => id === key) ||
      (Date.now() - at < IMAGE_TASK_EXPIRY_MS && !isImageTaskFinished(userId, key))
    return Array.isArray(orders) ? orders.filter(isRunningOrder).filter(mayRun) : []
  }
  const readRunning = () => stillRunning(readRecord(runningKey))
  const keepRunning = (orders: readonly RunningOrder[]) =>
    acceptsLocalData(userId) && unfinishedStorage.setJson(runningKey, { orders })
  /** Those of all tabs. */
  const readLost = () => stillRunning(deviceStorage.getJson(lostKey))
  const keepLost = (orders: readonly RunningOrder[]) =>
    acceptsLocalData(userId) && deviceStorage.setJson(lostKey, { orders })

  function end(key: string) {
    const isOther = (order: RunningOrder) => order.key !== key
    keepRunning(readRunning().filter(isOther))
    keepLost(readLost().filter(isOther))
  }

  return {
    async keyFor(order) {
      const fingerprint = await sha256Fingerprint(JSON.stringify(order.body))
      const running = readRunning()
      const mayBePaid = [...running, ...readLost()]
      if (pending?.fingerprint !== fingerprint) {
        const known = mayBePaid.find(sent => sent.fingerprint === fingerprint)
        pending = {
          key: known?.key ?? makeIdempotencyKey('imggen'),
          fingerprint,
          content: orderedContent(order),
          outline: outlineOf(order),
        }
      }
      keep(pending)
      const { key } = pending
      const at = mayBePaid.find(sent => sent.key === key)?.at ?? Date.now()
      keepRunning([...running.filter(sent => sent.key !== key), { key, fingerprint, at }])
      return key
    },
    latest,
    lose: key =>
      void keepLost([
        ...readLost().filter(order => order.key !== key),
        ...readRunning().filter(order => order.key === key),
      ]),
    end,
    isLatest: order => latest()?.outline === outlineOf(order),
    close() {
      // Its page may have been closed meanwhile: then it is known from the storage alone.
      const order = latest()
      if (!order) return
      pending = { ...order, fingerprint: '', outline: '' }
      keep(pending)
      end(order.key)
    },
    rest() {
      pending = null
    },
    drop() {
      const order = latest()
      if (order) end(order.key)
      pending = null
      unfinishedStorage.remove(storageKey)
    },
  }
}

function isRunningOrder(value: unknown): value is RunningOrder {
  const { key, fingerprint, at } = recordOf(value)
  return typeof key === 'string' && typeof fingerprint === 'string' && typeof at === 'number'
}

const outlineOf = ({ body: { images = [], ...body } }: ImageOrder): string =>
  JSON.stringify([body, ...images.map(({ purpose, dataUrl }) => [purpose, dataUrl.length])])
