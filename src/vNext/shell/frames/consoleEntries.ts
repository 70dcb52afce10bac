import {
  Bell,
  ChartNoAxesColumn,
  KeyRound,
  LayoutDashboard,
  MessageCircle,
  MessageSquareText,
  ReceiptText,
  Shield,
  Trophy,
  UserRound,
  Wallet,
} from 'lucide-react'
import type { ComponentType } from 'react'
import type { RoutePath } from '../kit/routing/routeInfo'
import { ImageModuleIcon, RoleModuleIcon, VideoModuleIcon, XuanxueModuleIcon } from '../kit/ui/icons'

export interface ConsoleEntry {
  readonly path: RoutePath
  /** A text key. */
  readonly label: string
  readonly icon: ComponentType<{ size?: number; className?: string }>
  /** Hidden until role-play is known to be open to this user. */
  readonly isRoleplay?: true
}

export interface ConsoleNavGroup {
  readonly label: string
  readonly entries: readonly ConsoleEntry[]
}

export const CONSOLE_NAV_GROUPS: readonly ConsoleNavGroup[] = [
  {
    label: '常用',
    entries: [
      { path: '/overview', label: '概览', icon: LayoutDashboard },
      { path: '/dashboard', label: '数据看板', icon: ChartNoAxesColumn },
      { path: '/chat', label: '聊天', icon: MessageCircle },
      { path: '/images', label: '图片', icon: ImageModuleIcon },
      { path: '/videos', label: '视频', icon: VideoModuleIcon },
      { path: '/roles', label: '角色', icon: RoleModuleIcon, isRoleplay: true },
      { path: '/xuanxue', label: '玄学', icon: XuanxueModuleIcon, isRoleplay: true },
      { path: '/leaderboard', label: '模型榜单', icon: Trophy },
    ],
  },
  {
    label: '接入',
    entries: [
      { path: '/keys', label: 'API Key', icon: KeyRound },
      { path: '/usage', label: '用量明细', icon: ReceiptText },
    ],
  },
  {
    label: '个人',
    entries: [
      { path: '/wallet', label: '钱包', icon: Wallet },
      { path: '/me', label: '个人资料', icon: UserRound },
      { path: '/announcements', label: '消息中心', icon: Bell },
      { path: '/feedback', label: '反馈与建议', icon: MessageSquareText },
    ],
  },
]

export const ADMIN_CONSOLE_NAV_GROUP: ConsoleNavGroup = {
  label: '管理',
  entries: [{ path: '/admin', label: '管理后台', icon: Shield }],
}

/** Pages without an entry of their own light that of the page they belong to. */
export const CONSOLE_NAV_ALIASES: Readonly<Record<string, RoutePath>> = {
  '/wallet/transactions': '/wallet',
  '/wallet/recharge': '/wallet',
}

export function consoleNavGroups({
  isStaff,
  hasRoleplay,
}: {
  readonly isStaff: boolean
  readonly hasRoleplay: boolean
}): readonly ConsoleNavGroup[] {
  const groups = isStaff ? [...CONSOLE_NAV_GROUPS, ADMIN_CONSOLE_NAV_GROUP] : CONSOLE_NAV_GROUPS
  return groups.map(group => ({
    ...group,
    entries: group.entries.filter(entry => hasRoleplay || !entry.isRoleplay),
  }))
}
