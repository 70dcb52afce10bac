import type { PersonRef, UserRef } from '../../core/api/types'
import { textAt } from './many'

/** Some have no name or no member number. */
export const userRef = (vary: Partial<UserRef> = {}, index = 0): UserRef => ({
  id: `user-${index}`,
  email:
    index % 5 === 3 ? `${'very.long.address.'.repeat(4)}${index}@example.com` : `user${index}@example.com`,
  displayName: index % 4 === 2 ? null : textAt(index),
  memberNo: index % 3 === 2 ? null : String(index + 1).padStart(5, '0'),
  ...vary,
})

export function personRef(index = 0): PersonRef {
  const { id, email, displayName } = userRef({}, index)
  return { id, email, displayName }
}
