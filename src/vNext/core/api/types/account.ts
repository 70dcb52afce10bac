export const USER_ROLES = ['user', 'operator', 'admin'] as const
export type UserRole = (typeof USER_ROLES)[number]

export const USER_STATUSES = ['active', 'suspended'] as const
export type UserStatus = (typeof USER_STATUSES)[number]

/** The signed-in account. */
export interface User {
  id: string
  /** The e-mail address or user name used to sign in. */
  email: string
  /** Five digits with leading zeros, such as "00007". */
  memberNo: string | null
  displayName: string | null
  avatarUrl: string | null
  role: UserRole
  status: UserStatus
  createdAt: string
  /** The account must choose a new password before anything else. */
  mustChangePassword?: boolean
}

/** One signed-in device. */
export interface DeviceSession {
  id: string
  deviceName: string
  /** A masked address such as "218.107.*.*". */
  ipHint: string | null
  /** Whether this is the device that asks. */
  current: boolean
  createdAt: string
  lastSeenAt: string
}

export interface AuthResult {
  accessToken: string
  refreshToken: string
  /** Lifetime of the access token in seconds. */
  expiresIn: number
  session: DeviceSession
  user: User
  /** Only after registering: what the new account was given. */
  signupBonusMicrounits?: number
}

export interface RegisterPolicy {
  emailVerificationRequired: boolean
  mailConfigured: boolean
}

export interface SentCode {
  sent: boolean
  cooldownSeconds: number
  expiresInSeconds: number
}

export type ErasureStatus = 'pending' | 'assigned' | 'erasing' | 'failed' | 'completed' | 'cancelled'

/** A user's request to have the account and its data erased. */
export interface ErasureRequest {
  id: string
  userId: string
  status: ErasureStatus
  identityVerifiedAt: string
  /** The administrator who took it on. */
  ownerUserId: string | null
  dueAt: string | null
  createdAt: string
  updatedAt: string
  completedAt: string | null
  lastError: string | null
}

/** What an erasure removes and what has to be kept. */
export interface ErasurePolicy {
  deleted: string[]
  retained: string[]
  notice: string
}

/** The published app document: newest version and where to get it. */
export interface AppMeta {
  latestAndroidVersion: string
  downloadUrl: string
  inviteCode: string
}
