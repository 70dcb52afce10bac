import type { AdminUser, ErasureRequest, ErasureStatus, Invite } from '../../core/api/types'
import { many, pick, textAt, timeAt } from './many'
import { userRef } from './userRefs'
import { wallet } from './wallet'

/** Suspended ones, staff, debts, risks, notes and bindings are among the first ten. */
export const adminUser = (vary: Partial<AdminUser> = {}, index = 0): AdminUser => ({
  ...userRef({}, index),
  avatarUrl: null,
  role: pick(['user', 'user', 'user', 'operator', 'user', 'admin'], index),
  status: index % 7 === 4 ? 'suspended' : 'active',
  createdAt: timeAt(index),
  wallet: wallet({
    availableMicrounits: pick([86_500_000, 0, -3_200_000, 9_876_543_210_000, 1], index),
    reservedMicrounits: index % 6 === 5 ? 1_200_000 : 0,
  }),
  riskFlags: index % 8 === 6 ? ['spend_spike', 'shared_account'] : [],
  modelGroups: index % 9 === 7 ? [{ id: 'premium', name: textAt(1) }] : [],
  adminNote: index % 5 === 1 ? textAt(index) : null,
  webSearchCount: index * 3,
  invitedBy: index % 2 === 1 ? { id: 'user-0', displayName: textAt(index) } : null,
  ...vary,
})
export const adminUsers = many(adminUser)

/** One in each state, then round again. */
export function erasureRequest(vary: Partial<ErasureRequest> = {}, index = 0): ErasureRequest {
  const status: ErasureStatus = pick(
    ['pending', 'assigned', 'erasing', 'failed', 'completed', 'cancelled'],
    index,
  )
  const isTaken = status !== 'pending' && status !== 'cancelled'
  return {
    id: `erasure-${index}`,
    userId: `user-${index}`,
    status,
    identityVerifiedAt: timeAt(index),
    ownerUserId: isTaken ? 'admin-1' : null,
    dueAt: isTaken ? timeAt(index - 200) : null,
    createdAt: timeAt(index),
    updatedAt: timeAt(index),
    completedAt: status === 'completed' ? timeAt(index) : null,
    lastError: status === 'failed' ? textAt(1) : null,
    ...vary,
  }
}

/** Used up, expired, disabled and personal ones follow the plain one. */
export const invite = (vary: Partial<Invite> = {}, index = 0): Invite => ({
  id: `invite-${index}`,
  label: index % 4 === 3 ? null : textAt(index),
  kind: index % 5 === 4 ? 'personal' : 'general',
  code: index % 5 === 4 ? `QC-PERSON-${index}` : null,
  uses: index % 4 === 1 ? 20 : 3,
  maxUses: 20,
  expiresAt: index % 4 === 2 ? '2026-07-10T23:59:59+08:00' : null,
  disabledAt: index % 4 === 3 ? timeAt(index) : null,
  createdAt: timeAt(index),
  createdBy: index % 6 === 5 ? null : { id: 'admin-1', displayName: textAt(index) },
  modelGroups: index % 3 === 1 ? [{ id: 'premium', name: '尊享' }] : [],
  ...vary,
})
