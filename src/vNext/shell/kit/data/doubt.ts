import { useEffect } from 'react'
import { type ApiError, isOffline, toApiError, wasAnswered } from '../../../core/errors'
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

/** By then a backend that was slow to answer has done its work. */
const LATER_MS = 10_000
let later: ReturnType<typeof setTimeout> | undefined

/**
 * Nobody knows what became of a write: all that the page shows of the backend is read again. Once more after a while,
 * since the backend may still be at work, or nobody may reach it before the line is back.
 */
export function readAgainInDoubt(): void {
  readAgain()
  clearTimeout(later)
  later = setTimeout(readAgainOnline, LATER_MS)
}

function readAgainOnline(): void {
  if (isOffline()) addEventListener('online', readAgainOnline, { once: true })
  else readAgain()
}

function readAgain(): void {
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
