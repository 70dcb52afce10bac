import {
  Activity,
  BellRing,
  CalendarCheck,
  Clapperboard,
  Drama,
  FileClock,
  Globe,
  Layers,
  LayoutDashboard,
  Lightbulb,
  type LucideIcon,
  Megaphone,
  MessageSquareText,
  ReceiptText,
  ScanEye,
  ScrollText,
  Tags,
  Ticket,
  TriangleAlert,
  UserRoundPlus,
  UserRoundX,
  UsersRound,
  WandSparkles,
} from 'lucide-react'
import type { RoutePath } from '../../shell/kit/routing/routeInfo'

export type AdminPath = Extract<RoutePath, '/admin' | `/admin/${string}`>

export interface AdminNavItem {
  readonly path: AdminPath
  /** A text key. */
  readonly label: string
  readonly icon: LucideIcon
  /** Operators do not see it. */
  readonly adminOnly?: true
}

/** The navigation until an administrator orders it otherwise. */
export const ADMIN_NAV_ITEMS: readonly AdminNavItem[] = [
  { path: '/admin', label: '经营总览', icon: LayoutDashboard },
  { path: '/admin/model-health', label: '模型监控', icon: Activity },
  { path: '/admin/users', label: '用户与余额', icon: UsersRound },
  { path: '/admin/models', label: '模型与价格', icon: Tags, adminOnly: true },
  { path: '/admin/model-groups', label: '模型分组', icon: Layers, adminOnly: true },
  { path: '/admin/content-monitor', label: '内容监控', icon: ScanEye, adminOnly: true },
  { path: '/admin/video-samples', label: '视频样品', icon: Clapperboard, adminOnly: true },
  { path: '/admin/roleplay', label: '角色扮演', icon: Drama, adminOnly: true },
  { path: '/admin/web-search', label: '联网查询', icon: Globe, adminOnly: true },
  { path: '/admin/codes', label: '充值码', icon: Ticket, adminOnly: true },
  { path: '/admin/invites', label: '邀请码', icon: UserRoundPlus, adminOnly: true },
  { path: '/admin/announcements', label: '公告', icon: Megaphone, adminOnly: true },
  { path: '/admin/notices', label: '推送通知', icon: BellRing, adminOnly: true },
  { path: '/admin/suggestions', label: '推荐语', icon: Lightbulb, adminOnly: true },
  { path: '/admin/presets', label: '场景预设', icon: WandSparkles, adminOnly: true },
  { path: '/admin/checkin', label: '每日签到', icon: CalendarCheck, adminOnly: true },
  { path: '/admin/feedback', label: '反馈', icon: MessageSquareText },
  { path: '/admin/usage', label: '使用明细', icon: ReceiptText },
  { path: '/admin/ledger', label: '账单流水', icon: ScrollText },
  { path: '/admin/anomalies', label: '异常请求', icon: TriangleAlert },
  { path: '/admin/audit', label: '审计记录', icon: FileClock, adminOnly: true },
  { path: '/admin/account-erasure', label: '账号注销处理', icon: UserRoundX, adminOnly: true },
]
