import type { ErasureStatus, User, UserRole, UserStatus } from './account'
import type { Wallet } from './billing'
import type { NamedRef } from './models'
import type { PageQuery } from './paging'

/** A user named inside a list of the console. */
export interface UserRef {
  id: string
  email: string
  displayName: string | null
  memberNo: string | null
}

/** A person named without a member number: an operator, an owner, an inviter. */
export type PersonRef = Pick<UserRef, 'id' | 'email' | 'displayName'>

export interface AdminUser extends User {
  wallet: Wallet
  /** Codes such as "spend_spike". */
  riskFlags: string[]
  /** The price groups the account is bound to. */
  modelGroups: NamedRef[]
  adminNote: string | null
  webSearchCount: number
  invitedBy?: Pick<UserRef, 'id' | 'displayName'> | null
}

export interface AdminUserQuery extends PageQuery {
  query?: string | undefined
  status?: UserStatus | '' | undefined
}

/** The roles that can be given from the console. */
export type AssignableRole = Exclude<UserRole, 'admin'>

export interface AdminErasureQuery extends PageQuery {
  status?: ErasureStatus | '' | undefined
}
