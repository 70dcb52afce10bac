/*
 * Builds the demo's account data: the signed-in user, that user's device sessions, the member list
 * of the admin console and the invites. Most records derive from demoUser and demoWallet, so a
 * change to either shows up in several places here. Callers can read the constants directly, ask
 * demoUserRef for a short reference to one member, or call peopleSeeds for the slice that starts
 * the state.
 */
import type { AdminUser, DeviceSession, Invite, PersonRef, UserRef } from '../../../core/api/types'
import { demoAuthResult, demoUser } from '../../../core/demo/session'
import type { PeopleSlice } from '../types'
import { demoWallet } from './money'

/** The invite code that the demo accepts at registration. */
export const demoInviteCode = 'QC-GUESTS-4817'

/** The one recharge code that the demo redeems; it is the demo user's personal invite code too. */
export const demoRechargeCode = 'QC-PLUM-8391'

export const demoSessions: readonly DeviceSession[] = [
  demoAuthResult.session,
  {
    id: '9e50b3d7-14ca-4f68-b2e9-7d06c81fa435',
    deviceName: '栖川 App · Android',
    ipHint: '218.107.*.*',
    current: false,
    createdAt: '2026-07-10T09:12:00+08:00',
    lastSeenAt: '2026-07-12T22:40:00+08:00',
  },
]

/**
 * Each row spreads demoUser first and then overrides it, so any field not restated keeps the demo
 * user's value. Wallet amounts are in millionths of a yuan and the display text is not computed
 * from them: 3_200_000 goes with '¥3.20', so change both together.
 */
export const DEMO_ADMIN_USERS: readonly AdminUser[] = [
  {
    ...demoUser,
    id: 'u-demo-01',
    email: 'guest01@example.com',
    displayName: '内测用户 01',
    role: 'user',
    wallet: demoWallet,
    riskFlags: [],
    modelGroups: [],
    adminNote: null,
    webSearchCount: 0,
    invitedBy: { id: demoUser.id, displayName: demoUser.displayName },
  },
  {
    ...demoUser,
    id: 'u-demo-02',
    email: 'guest02@example.com',
    displayName: '内测用户 02',
    role: 'user',
    wallet: { ...demoWallet, availableMicrounits: 3_200_000, displayAvailable: '¥3.20' },
    riskFlags: ['spend_spike'],
    modelGroups: [{ id: 'premium', name: '尊享' }],
    adminNote: '老客户，充值走微信；有问题优先电话联系',
    webSearchCount: 47,
    invitedBy: { id: 'u-demo-01', displayName: '内测用户 01' },
  },
  {
    ...demoUser,
    id: 'u-demo-03',
    email: 'guest03@example.com',
    displayName: '内测用户 03',
    role: 'user',
    status: 'suspended',
    wallet: { ...demoWallet, availableMicrounits: 0, displayAvailable: '¥0.00' },
    riskFlags: [],
    modelGroups: [],
    adminNote: null,
    webSearchCount: 3,
    invitedBy: null,
  },
]

/** The demo admin user at a position, as the lists of the console name people. */
export function demoUserRef(position: number): UserRef {
  const user = DEMO_ADMIN_USERS[position]
  // Positions count from 0, so 0 to 2 work; 3, -1 or 1.5 find nothing and throw here instead of
  // passing undefined on.
  if (!user) throw new RangeError(`There is no demo user at position ${position}`)
  const { id, email, displayName, memberNo } = user
  return { id, email, displayName, memberNo }
}

export const DEMO_OPERATOR: Readonly<PersonRef> = {
  id: demoUser.id,
  email: demoUser.email,
  displayName: demoUser.displayName,
}

/**
 * The rows cover different states: open with 3 of 1000 uses, personal with a readable code, and
 * one that is used up (20 of 20) as well as disabled before its expiry.
 */
export const DEMO_INVITES: readonly Invite[] = [
  {
    id: 'inv-fixture-001',
    label: '本地启动邀请码',
    kind: 'general',
    code: null,
    uses: 3,
    maxUses: 1000,
    expiresAt: null,
    disabledAt: null,
    createdAt: '2026-07-08T10:00:00+08:00',
    createdBy: { id: demoUser.id, displayName: '栖川管理员' },
    modelGroups: [{ id: 'premium', name: '尊享' }],
  },
  {
    id: 'inv-fixture-002',
    label: '个人邀请码',
    kind: 'personal',
    code: demoRechargeCode,
    uses: 1,
    maxUses: 200,
    expiresAt: null,
    disabledAt: null,
    createdAt: '2026-07-02T09:00:00+08:00',
    createdBy: { id: demoUser.id, displayName: demoUser.displayName },
    modelGroups: [],
  },
  {
    id: 'inv-fixture-003',
    label: '首批内测口令',
    kind: 'general',
    code: null,
    uses: 20,
    maxUses: 20,
    expiresAt: '2026-07-10T23:59:59+08:00',
    disabledAt: '2026-07-05T12:00:00+08:00',
    createdAt: '2026-06-28T10:00:00+08:00',
    createdBy: { id: demoUser.id, displayName: '栖川管理员' },
    modelGroups: [],
  },
]

/**
 * Every call makes new arrays, so adding or removing entries leaves the constants alone. The copy
 * is shallow: the records inside, and me, are shared, so replace a record rather than changing its
 * fields.
 */
export const peopleSeeds = (): PeopleSlice => ({
  me: demoUser,
  sessions: [...demoSessions],
  adminUsers: [...DEMO_ADMIN_USERS],
  adminInvites: [...DEMO_INVITES],
})
