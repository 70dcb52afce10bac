import type { MouseEvent } from 'react'
import { isRepeatedPress } from '../repeatedPress'

/**
 * For what lies behind a surface: a press there closes it. The second half of a double press was meant for
 * the button that opened the surface, and closes nothing.
 */
export const overlayPress = (close: () => void) => (event: MouseEvent) => {
  if (!isRepeatedPress(event)) close()
}
