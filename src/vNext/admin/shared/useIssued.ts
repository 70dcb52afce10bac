import { useState } from 'react'
import { useSession } from '../../core/contexts'

interface Unsaved {
  readonly userId: string | undefined
  readonly name: string
  readonly secret: unknown
}

/** In memory alone, with the sign-in that it belongs to. */
const unsaved = new WeakMap<object, Unsaved>()

/**
 * What the backend shows only once, until somebody says that it is saved. A sign-in that runs out takes the page
 * away, but not this: it is there again after the same user's next one.
 */
export function useIssued<T>(name: string) {
  const { store, user } = useSession()
  const [issued, setIssued] = useState(() => {
    const known = unsaved.get(store)
    if (known && known.userId !== user?.id) unsaved.delete(store)
    return known?.userId === user?.id && known?.name === name ? (known.secret as T) : null
  })
  const change = (secret: T | null) => {
    if (secret) unsaved.set(store, { userId: user?.id, name, secret })
    else unsaved.delete(store)
    setIssued(secret)
  }
  return [issued, change] as const
}
