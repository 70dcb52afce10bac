import type { LucideIcon } from 'lucide-react'
import { memo, useRef, type WheelEvent } from 'react'
import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAdminFeedbackUnread } from '../../shell/kit/inbox'
import { useHashRoute } from '../../shell/kit/routing/useHashRoute'
import { classes } from '../../shell/kit/ui'
import { ReplacingLink } from '../../shell/kit/ui/ReplacingLink'
import type { useDragReorder } from '../shared/useDragReorder'
import type { AdminNavItem } from './navItems'
import { useNavPlace } from './useNavPlace'

const MAX_SHOWN_COUNT = 99

interface AdminNavProps {
  readonly items: readonly AdminNavItem[]
  readonly active: string
  readonly iconSize: number
  /** Lets the user change the order. */
  readonly reorder?: Pick<ReturnType<typeof useDragReorder>, 'dragProps' | 'dropClass'>
  readonly onFollow?: () => void
}

export function AdminNav({ items, active, iconSize, reorder, onFollow }: AdminNavProps) {
  const { t } = useI18n()
  const from = useHashRoute().query.get('from')
  const nav = useRef<HTMLElement>(null)
  useNavPlace(nav, active)
  return (
    <nav ref={nav} className="qc-console-nav" aria-label={t('管理导航')} onWheel={scrollSideways}>
      {items.map(({ path, label, icon }) => (
        // Back leads out of the console, not through all the pages one has looked at.
        <ReplacingLink
          key={path}
          to={path}
          params={{ from }}
          {...reorder?.dragProps(path)}
          className={classes('qc-console-navitem', path === active && 'is-active', reorder?.dropClass(path))}
          aria-current={path === active ? 'page' : undefined}
          onClick={onFollow}
        >
          <NavLabel icon={icon} size={iconSize} text={t(label)} />
          {path === '/admin/feedback' && <UnreadFeedback />}
        </ReplacingLink>
      ))}
    </nav>
  )
}

interface NavLabelProps {
  readonly icon: LucideIcon
  readonly size: number
  readonly text: string
}

/** Stays as it is while another row is lit. */
const NavLabel = memo(function NavLabel({ icon: Icon, size, text }: NavLabelProps) {
  return (
    <>
      <Icon size={size} className="qc-icon" />
      <span className="qc-ellipsis">{text}</span>
    </>
  )
})

/** In a narrow window the navigation is one long row, and most mice have a wheel for up and down alone. */
function scrollSideways({ currentTarget: nav, deltaX, deltaY }: WheelEvent<HTMLElement>) {
  if (deltaX === 0) nav.scrollLeft += deltaY
}

function UnreadFeedback() {
  const { t } = useI18n()
  const count = useAdminFeedbackUnread(useSession().user?.id)
  if (count === 0) return null
  return (
    <span className="qc-count" role="img" aria-label={t('{n} 条未读反馈', { n: count })}>
      {count > MAX_SHOWN_COUNT ? `${MAX_SHOWN_COUNT}+` : count}
    </span>
  )
}
