import type { DocJobInput } from '../../../core/api/types'
import type { IdempotentSubmission } from '../../../core/idempotency'
import { forgetWithUser } from '../../../core/userMemory'

/** Document jobs that were asked for and not accepted yet. */
export interface DocOrders {
  /** What the user wants done, by answer and kind of job. */
  readonly wishes: Map<string, string>
  /** Sent without an answer: the job may exist, and is asked for again under its key. */
  submission: IdempotentSubmission<DocJobInput> | null
}

export const createDocOrders = (): DocOrders => ({ wishes: new Map(), submission: null })

/** The signed-in user's, for as long as the browser's page lives. */
export const docOrders = createDocOrders()
forgetWithUser(() => {
  docOrders.wishes.clear()
  docOrders.submission = null
})
