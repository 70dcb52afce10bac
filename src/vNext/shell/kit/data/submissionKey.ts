import { makeIdempotencyKey } from '../../../core/idempotency'
import { recordOf } from '../../../core/isRecord'
import { unfinishedStorage } from '../../../core/storage/safe'

/** After a day nobody waits for an answer any more: who asks for the same again wants another one. */
const WAITING_MS = 86_400_000
/** So many texts are tried at the most before one goes back to the first. */
const MAX_ORDERS = 8

/**
 * The keys of orders that may already be paid for. Each text keeps its own until the backend has accepted it, also when
 * another one was sent in between, and when the page goes away meanwhile.
 */
export interface SubmissionKey {
  keyFor(payload: string): string
  /** The text that was sent last, unless it was accepted, as far as is known. */
  unanswered(): string | null
  /** This text has its answer: who sends it again asks for another one. */
  forget(payload: string): void
}

interface Order {
  readonly key: string
  readonly payload: string
  readonly at: number
}

interface Orders {
  readonly orders: readonly Order[]
  readonly last: string | null
}

/** `storageKey` names the user between its dots, so that it goes with them. */
export function createSubmissionKey(storageKey: string, actionName: string): SubmissionKey {
  // For devices that store nothing.
  let unstored: Orders | null = null
  // Read anew each time: another page may have had the answer.
  const read = () => unstored ?? readOrders(storageKey)
  const write = (now: Orders) => {
    unstored = unfinishedStorage.setJson(storageKey, now) ? null : now
  }
  return {
    keyFor(payload) {
      const { orders } = read()
      const known = orders.find(order => order.payload === payload)
      const order = known ?? { key: makeIdempotencyKey(actionName), payload, at: Date.now() }
      const others = orders.filter(other => other !== known)
      write({ orders: [order, ...others].slice(0, MAX_ORDERS), last: payload })
      return order.key
    },
    unanswered: () => read().last,
    forget(payload) {
      const { orders, last } = read()
      const others = orders.filter(order => order.payload !== payload)
      if (others.length > 0) write({ orders: others, last: last === payload ? null : last })
      else {
        unstored = null
        unfinishedStorage.remove(storageKey)
      }
    },
  }
}

function readOrders(storageKey: string): Orders {
  const { orders, last } = readRecord(storageKey)
  const waiting = Array.isArray(orders) ? orders.filter(isOrder).filter(isWaitedFor) : []
  return { orders: waiting, last: waiting.find(({ payload }) => payload === last)?.payload ?? null }
}

function isOrder(value: unknown): value is Order {
  const { key, payload } = recordOf(value)
  return typeof key === 'string' && typeof payload === 'string'
}

const isWaitedFor = ({ at }: { readonly at?: unknown }): boolean => Date.now() - Number(at) <= WAITING_MS

/** What is kept under a key, each field yet to be examined. */
export function readRecord(key: string): Readonly<Record<string, unknown>> {
  return recordOf(unfinishedStorage.getJson(key))
}

/** The same of something that was sent, for as long as its end may be waited for. */
export function readSent(key: string): Readonly<Record<string, unknown>> {
  const sent = readRecord(key)
  return isWaitedFor(sent) ? sent : {}
}

export const keepSent = (key: string, sent: object): void =>
  void unfinishedStorage.setJson(key, { ...sent, at: Date.now() })
