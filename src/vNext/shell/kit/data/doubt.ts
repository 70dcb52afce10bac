import { useEffect } from 'react'
import { type ApiError, toApiError, wasAnswered } from '../../../core/errors'
import { useLatest } from './useLatest'

const readers = new Set<() => void>()
const harmless = new WeakSet<ApiError>()

/** Whether a write may have been carried out although it failed. */
export const isInDoubt = (error: ApiError): boolean => !wasAnswered(error) && !harmless.has(error)

/** For a call that changes nothing, within a write: when it fails, nothing is in doubt. */
export async function onlyReading<Answer>(read: Promise<Answer>): Promise<Answer> {
  try {
    return await read
  } catch (failure) {
    const error = toApiError(failure)
    harmless.add(error)
    throw error
  }
}

/** Nobody knows what became of a write: all that the page shows of the backend is read again. */
export function readAgainInDoubt(): void {
  for (const read of [...readers]) read()
}

/** Reads again what the page shows whenever the outcome of a write is unknown. */
export function useDoubt(read: () => void): void {
  const latest = useLatest(read)
  useEffect(() => {
    const reader = () => latest.current()
    readers.add(reader)
    return () => void readers.delete(reader)
  }, [latest])
}
