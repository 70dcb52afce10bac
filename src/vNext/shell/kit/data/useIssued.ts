import { useState } from 'react'
import { useSession } from '../../../core/contexts'

/** By sign-in, user and name; in memory alone. */
const unsaved = new WeakMap<
  object,
  { readonly userId: string | undefined; readonly secrets: Map<string, unknown> }
>()

/**
 * What the backend shows only once, until somebody says that it is saved. A sign-in that runs out takes the page
 * away, but not this: it is there again after the same user's next one.
 */
export function useIssued<T>(name: string) {
  const { store, user } = useSession()
  const secretsOfUser = () => {
    const known = unsaved.get(store)
    if (known && known.userId === user?.id) return known.secrets
    const secrets = new Map<string, unknown>()
    unsaved.set(store, { userId: user?.id, secrets })
    return secrets
  }
  const [issued, setIssued] = useState(() => (secretsOfUser().get(name) ?? null) as T | null)
  const change = (secret: T | null) => {
    if (secret) secretsOfUser().set(name, secret)
    else secretsOfUser().delete(name)
    setIssued(secret)
  }
  return [issued, change] as const
}
