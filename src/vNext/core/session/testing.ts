import type { AuthResult } from '../api/types'
import { demoAuthResult, demoUser } from '../demo/session'
import { type SafeStorage, safeStorage } from '../storage/safe'

/** A device of its own: what is stored lives in `items`, and writing can be refused. */
export function testDevice(): SafeStorage & { items: Map<string, string>; refusesWrites: boolean } {
  const items = new Map<string, string>()
  const write = (change: () => void) => {
    if (device.refusesWrites) throw new Error('quota exceeded')
    change()
  }
  const device = {
    ...safeStorage(
      () =>
        ({
          getItem: (key: string) => items.get(key) ?? null,
          setItem: (key: string, value: string) => write(() => items.set(key, value)),
          removeItem: (key: string) => write(() => items.delete(key)),
        }) as unknown as Storage,
    ),
    items,
    refusesWrites: false,
  }
  return device
}

export function signIn(name: string): AuthResult {
  return {
    ...demoAuthResult,
    accessToken: `access-${name}`,
    refreshToken: `refresh-token-of-${name}`,
    user: { ...demoUser, id: name },
  }
}
