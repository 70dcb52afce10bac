import { useEffect, useEffectEvent } from 'react'
import { isBusy } from '../../../../core/flags/busy'
import { isComposing } from '../../../../shell/kit/ui'

const WRITES = 'input, textarea, select, [contenteditable]'

/**
 * Single letters as commands, wherever the focus is. Shortcuts of the browser, a key held down and whatever is
 * typed or done in a dialog are none: a letter publishes a script at once.
 */
export function useReviewKeys(commands: Readonly<Record<string, () => void>>): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.ctrlKey || event.metaKey || event.altKey || event.repeat || isComposing(event)) return
    if (isBusy() || (event.target instanceof Element && event.target.closest(WRITES))) return
    const letter = event.key.toLowerCase()
    if (!Object.hasOwn(commands, letter)) return
    // The command may move the focus into a field, where the letter would be written.
    event.preventDefault()
    commands[letter]?.()
  })
  useEffect(() => {
    const listen = (event: KeyboardEvent) => onKeyDown(event)
    window.addEventListener('keydown', listen)
    return () => window.removeEventListener('keydown', listen)
  }, [])
}
