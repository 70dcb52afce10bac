/** Where "back" leads; some pages go back to where the user came from, named by `from` in the address. */
export type BackTarget =
  string | { readonly from: Readonly<Record<string, string>>; readonly otherwise: string }

/** What stands around a page on wide browser screens; on narrow ones and in the phone shell it stands alone. */
export type WideFrame =
  | { readonly layout: 'card' | 'phone' }
  | {
      readonly layout: 'console'
      /** The navigation entry that is lit. */
      readonly active: string
      readonly mode: 'page' | 'fill'
      /** Keeps its navigation on narrow browser screens too. */
      readonly always?: true
    }

export interface RouteInfo {
  /** Key of the document title. */
  readonly title: string | null
  readonly back: BackTarget | null
  /** Needs a signed-in user; so does every path below it. */
  readonly isProtected: boolean
  /** Null where the page brings its own frame. */
  readonly frame: WideFrame | null
}

const CARD = { layout: 'card' } as const
const PHONE = { layout: 'phone' } as const
const page = (active: string) => ({ layout: 'console', active, mode: 'page' }) as const
const fill = (active: string) => ({ layout: 'console', active, mode: 'fill' }) as const
const always = (active: string) => ({ ...page(active), always: true }) as const

const open = (title: string | null, back: BackTarget | null, frame: WideFrame): RouteInfo => ({
  title,
  back,
  isProtected: false,
  frame,
})
const guarded = (title: string | null, back: BackTarget | null, frame: WideFrame | null): RouteInfo => ({
  title,
  back,
  isProtected: true,
  frame,
})

const ADMIN_PAGE = guarded('管理后台', '/admin', null)

/** Everything about a route that needs no page; the route table binds each of these paths to its page. */
export const ROUTES = {
  '/login': open('登录', null, CARD),
  '/register': open('邀请码注册', '/login', CARD),
  '/reset-password': open('找回密码', '/login', CARD),
  '/account-erasure-receipt': open(null, '/chat', PHONE),

  '/chat': guarded('聊天', null, fill('/chat')),
  '/scenes': guarded('场景与指令', '/chat', page('/chat')),
  '/images': guarded('文生图', '/chat', page('/images')),
  '/videos': guarded('生成视频', '/chat', page('/videos')),
  '/roles': guarded('剧本馆', '/chat', page('/roles')),
  '/tavern': guarded('酒馆', '/roles', fill('/roles')),
  '/xuanxue': guarded('玄学馆', '/chat', page('/xuanxue')),

  '/overview': guarded('概览', '/chat', always('/overview')),
  '/dashboard': guarded('数据看板', '/chat', always('/dashboard')),
  '/wallet': guarded(
    '钱包',
    { from: { me: '/me', images: '/images', videos: '/videos' }, otherwise: '/chat' },
    page('/wallet'),
  ),
  '/wallet/transactions': guarded('资金流水', '/wallet', page('/wallet')),
  '/wallet/recharge': guarded('在线充值', '/wallet', page('/wallet')),
  '/wallet/orders': guarded(
    '充值记录',
    { from: { ledger: '/wallet/transactions' }, otherwise: '/wallet' },
    page('/wallet'),
  ),
  '/usage': guarded(
    '用量明细',
    { from: { me: '/me', keys: '/keys', ledger: '/wallet/transactions' }, otherwise: '/wallet' },
    page('/usage'),
  ),
  '/keys': guarded('API Key', { from: { wallet: '/wallet' }, otherwise: '/me' }, page('/keys')),
  '/leaderboard': open('模型榜单', { from: { chat: '/chat' }, otherwise: '/me' }, page('/leaderboard')),

  '/me': guarded('我的', '/chat', page('/me')),
  '/me/memory': guarded('记忆', '/me', page('/me')),
  '/me/erasure': guarded(null, '/chat', page('/me')),
  '/feedback': guarded('反馈与建议', '/me', page('/feedback')),
  '/announcements': guarded('消息中心', '/me', page('/announcements')),

  '/admin': guarded('管理后台', '/me', null),
  '/admin/users': ADMIN_PAGE,
  '/admin/usage': ADMIN_PAGE,
  '/admin/codes': ADMIN_PAGE,
  '/admin/invites': ADMIN_PAGE,
  '/admin/ledger': ADMIN_PAGE,
  '/admin/checkin': ADMIN_PAGE,
  '/admin/presets': ADMIN_PAGE,
  '/admin/models': ADMIN_PAGE,
  '/admin/model-groups': ADMIN_PAGE,
  '/admin/model-health': ADMIN_PAGE,
  '/admin/web-search': ADMIN_PAGE,
  '/admin/account-erasure': ADMIN_PAGE,
  '/admin/anomalies': ADMIN_PAGE,
  '/admin/audit': ADMIN_PAGE,
  '/admin/content-monitor': ADMIN_PAGE,
  '/admin/announcements': ADMIN_PAGE,
  '/admin/notices': ADMIN_PAGE,
  '/admin/feedback': ADMIN_PAGE,
  '/admin/suggestions': ADMIN_PAGE,
  '/admin/video-samples': ADMIN_PAGE,
  '/admin/roleplay': ADMIN_PAGE,
} as const satisfies Record<string, RouteInfo>

export type RoutePath = keyof typeof ROUTES

/** The sign-in family: nothing may open over its forms. */
export const AUTH_ROUTES: readonly string[] = [
  '/login',
  '/register',
  '/reset-password',
  '/account-erasure-receipt',
] satisfies RoutePath[]

export const isRoutePath = (path: string): path is RoutePath => Object.hasOwn(ROUTES, path)

export function routeInfo(path: string): RouteInfo | null {
  return isRoutePath(path) ? ROUTES[path] : null
}

const PROTECTED_PATHS = Object.entries<RouteInfo>(ROUTES).flatMap(([path, route]) =>
  route.isProtected ? [path] : [],
)

export function isProtectedPath(path: string): boolean {
  return PROTECTED_PATHS.some(prefix => path === prefix || path.startsWith(`${prefix}/`))
}

/** The key of a page's title, or null where the product's name alone is the title. */
export function pageTitleFor(path: string): string | null {
  if (path.startsWith('/admin')) return ADMIN_PAGE.title
  return routeInfo(path)?.title ?? null
}
