import { useCallback, useEffect, useRef } from 'react'

/** Answers the question whether the user is in the middle of a text: still in the field, and it is not empty. */
export function useWriting(): () => boolean {
  // A field that was filled by itself, such as a draft, is none that somebody writes in.
  const written = useRef<EventTarget | null>(null)
  useEffect(() => {
    const onInput = ({ target }: Event) => {
      written.current = target
    }
    document.addEventListener('input', onInput, true)
    return () => document.removeEventListener('input', onInput, true)
  }, [])
  return useCallback(() => {
    const field = written.current
    return field !== null && field === document.activeElement && 'value' in field && field.value !== ''
  }, [])
}
