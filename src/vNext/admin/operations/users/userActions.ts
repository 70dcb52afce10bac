import type { AdminUser, User } from '../../../core/api/types'
import { routeHref } from '../../../shell/kit/routing/route'
import type { RowAction } from '../../../shell/kit/ui'
import type { UserChange } from './userChanges'

/** What an administrator has been asked about, and of whom. */
export type UserQuestion =
  | { readonly ask: 'change'; readonly change: UserChange; readonly user: AdminUser }
  | { readonly ask: 'adjust' | 'groups' | 'reset'; readonly user: AdminUser }

interface Surroundings {
  readonly t: (text: string) => string
  readonly viewer: User | null
  /** Where the visit to the console came from; links carry it on. */
  readonly from: string | null
  readonly groups: 'loading' | 'ready' | 'error'
  readonly ask: (question: UserQuestion) => void
}

/** Null where the viewer may not do it, or nobody may do it to this user. */
type ActionOf = (user: AdminUser, surroundings: Surroundings) => Omit<RowAction, 'id' | 'props'> | null

const isAdmin = (user: User | null) => user?.role === 'admin'

const USER_ACTIONS = {
  usage: ({ id, email }, { t, from }) => ({
    label: t('用量'),
    href: routeHref('/admin/usage', { from, userId: id, userLabel: email }),
  }),
  ledger: ({ id }, { t, from }) => ({
    label: t('流水'),
    href: routeHref('/admin/ledger', { from, userId: id }),
  }),
  adjust: (user, { t, viewer, ask }) =>
    isAdmin(viewer) ? { label: t('aop.adjust'), onSelect: () => ask({ ask: 'adjust', user }) } : null,
  groups: (user, { t, viewer, groups, ask }) =>
    isAdmin(viewer)
      ? {
          label: t('分组'),
          disabled: groups !== 'ready',
          title: groups === 'error' ? t('分组列表加载失败，请刷新页面重试') : undefined,
          onSelect: () => ask({ ask: 'groups', user }),
        }
      : null,
  reset: (user, { t, viewer, ask }) =>
    isAdmin(viewer) && user.id !== viewer?.id
      ? { label: t('重置密码'), onSelect: () => ask({ ask: 'reset', user }) }
      : null,
  status: (user, { t, viewer, ask }) => {
    if (!isAdmin(viewer) || user.id === viewer?.id) return null
    const isActive = user.status === 'active'
    return {
      label: t(isActive ? '停用' : '恢复'),
      danger: isActive,
      onSelect: () => ask({ ask: 'change', change: isActive ? 'suspend' : 'restore', user }),
    }
  },
  role: (user, { t, viewer, ask }) => {
    if (!isAdmin(viewer) || isAdmin(user)) return null
    const isOperator = user.role === 'operator'
    return {
      label: t(isOperator ? '撤销协管' : '设为协管'),
      onSelect: () => ask({ ask: 'change', change: isOperator ? 'dismiss' : 'appoint', user }),
    }
  },
} as const satisfies Record<string, ActionOf>

export type UserAction = keyof typeof USER_ACTIONS

/** In the order of those who never moved one. */
export const USER_ROW_ACTIONS = Object.keys(USER_ACTIONS) as UserAction[]

export const userAction = (name: UserAction, user: AdminUser, surroundings: Surroundings) =>
  USER_ACTIONS[name](user, surroundings)
