import { ChevronLeft, Menu } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useKeptScroll } from '../../shell/kit/data/useKept'
import { useAdminFeedbackUnread } from '../../shell/kit/inbox'
import { routeHref } from '../../shell/kit/routing/route'
import { useHashRoute } from '../../shell/kit/routing/useHashRoute'
import { ThemeSwitch } from '../../shell/kit/theme/ThemeSwitch'
import { AppGlyph, IconButton, SideDrawer, useNarrow } from '../../shell/kit/ui'
import { ConsoleBrand } from '../../shell/kit/ui/ConsoleBrand'
import { ReplacingLink } from '../../shell/kit/ui/ReplacingLink'
import { useDragReorder } from '../shared/useDragReorder'
import { AdminNav } from './AdminNav'
import { ADMIN_NAV_ITEMS, type AdminNavItem } from './navItems'
import { useFeedbackPoll } from './useFeedbackPoll'
import './frame.css'

const NAV_ORDER_KEY = 'qc.admin.nav.order.v1'

const pathOf = ({ path }: AdminNavItem) => path

interface AdminLayoutProps {
  /** The path of the page. */
  readonly active: string
  readonly children: ReactNode
}

/**
 * The whole screen of the console: navigation at the side, or behind a button on a phone. It stays while the
 * pages in it change.
 */
export function AdminLayout({ active, children }: AdminLayoutProps) {
  const isOperator = useSession().user?.role === 'operator'
  const { orderedItems, ...reorder } = useDragReorder(ADMIN_NAV_ITEMS, pathOf, NAV_ORDER_KEY)
  const items = isOperator ? orderedItems.filter(item => !item.adminOnly) : orderedItems
  useFeedbackPoll(active)

  return (
    <div className="qc-admin qc-screen">
      <TopBar active={active} items={items} />
      <SideColumn>
        <AdminNav items={items} active={active} iconSize={17} reorder={reorder} />
      </SideColumn>
      <Main key={active}>{children}</Main>
    </div>
  )
}

function Main({ children }: { readonly children: ReactNode }) {
  const main = useRef<HTMLElement>(null)
  useKeptScroll('page', main)
  return (
    <main ref={main} className="qc-admin-main">
      <div className="qc-admin-body">{children}</div>
    </main>
  )
}

function TopBar({ active, items }: { readonly active: string; readonly items: readonly AdminNavItem[] }) {
  const { t } = useI18n()
  const [isOpen, setIsOpen] = useState(false)
  const isNarrow = useNarrow()
  const hasUnread = useAdminFeedbackUnread(useSession().user?.id) > 0
  const from = useHashRoute().query.get('from')
  const isHome = active === '/admin'
  const title = isHome ? undefined : ADMIN_NAV_ITEMS.find(({ path }) => path === active)?.label
  const back = {
    className: 'qc-iconbtn',
    'aria-label': t(isHome ? '返回我的页面' : '返回管理首页'),
    children: <ChevronLeft size={22} className="qc-icon" />,
  }
  return (
    <header className="qc-admin-top">
      <ReplacingLink {...back} {...(isHome ? { to: '/me' } : { to: '/admin', params: { from } })} isUp />
      <div className="qc-admin-title">
        {isHome && <AppGlyph size={22} dot="gold" />}
        <h1>{t(title ?? '管理后台')}</h1>
      </div>
      <IconButton label={t('管理导航')} onClick={() => setIsOpen(true)}>
        <Menu size={20} className="qc-icon" />
        {hasUnread && <span className="qc-reddot" />}
      </IconButton>
      <SideDrawer open={isOpen && isNarrow} onClose={() => setIsOpen(false)} title={t('管理导航')}>
        <AdminNav items={items} active={active} iconSize={18} onFollow={() => setIsOpen(false)} />
      </SideDrawer>
    </header>
  )
}

function SideColumn({ children }: { readonly children: ReactNode }) {
  const { t } = useI18n()
  return (
    <aside className="qc-console-side">
      <header className="qc-admin-brand">
        <ConsoleBrand part={t('管理后台')} />
        <a
          className="qc-iconbtn is-small"
          href={routeHref('/me')}
          aria-label={t('返回我的页面')}
          title={t('返回我的页面')}
        >
          <ChevronLeft size={18} className="qc-icon" />
        </a>
      </header>
      {children}
      <div className="qc-console-foot">
        <ThemeSwitch compact />
      </div>
    </aside>
  )
}
