import { toApiError, wasAnswered, writeFailure } from '../../../core/errors'
import { createActionKeys } from './actionKeys'
import { doneIfGone } from './doneIfGone'

/**
 * The answer of a write that may be sent again. Where none came, `look` asks the backend for what the write was to
 * bring about; undefined says that it is not there, or not yet.
 */
export async function answerOf<Answer>(
  write: Promise<Answer>,
  look?: () => Promise<Answer | undefined>,
): Promise<Answer> {
  try {
    return await write
  } catch (thrown) {
    const error = toApiError(thrown)
    const found = wasAnswered(error) ? undefined : await look?.().catch(() => undefined)
    if (found !== undefined) return found
    throw writeFailure(error, true)
  }
}

export const isMissing = (read: Promise<unknown>): Promise<boolean> =>
  read.then(
    () => false,
    thrown => {
      doneIfGone(thrown)
      return true
    },
  )

/** Ends well also where somebody else was faster: what is gone is removed. */
export async function removalOf(remove: Promise<unknown>, isGone: () => Promise<boolean>): Promise<void> {
  const isRemoved = answerOf(
    remove.then(() => true),
    async () => (await isGone()) || undefined,
  )
  await isRemoved.catch(doneIfGone)
}

/** Sends what is done to each target under one key until the backend has answered: asked for again, it is the same. */
export function createKeyedWrite(actionName: string) {
  const keys = createActionKeys(actionName, 'answer')
  return async <Answer>(
    target: string,
    send: (key: string) => Promise<Answer>,
    look?: () => Promise<Answer | undefined>,
  ): Promise<Answer> => {
    try {
      const answer = await answerOf(send(keys.keyFor(target, null)), look)
      keys.succeeded(target)
      return answer
    } catch (error) {
      keys.failed(target, error)
      throw error
    }
  }
}
