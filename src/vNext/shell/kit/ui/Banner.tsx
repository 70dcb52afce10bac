import { CircleAlert, CircleCheck, Info, TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import './banner.css'
import { classes } from './classes'

const BANNER_ICONS = {
  info: Info,
  warn: TriangleAlert,
  danger: CircleAlert,
  ok: CircleCheck,
} as const

interface BannerProps {
  readonly tone?: keyof typeof BANNER_ICONS
  readonly children: ReactNode
  /** A link, or a button of class `is-action`. */
  readonly action?: ReactNode
}

/** A notice in the flow of the page. */
export function Banner({ tone = 'info', children, action }: BannerProps) {
  const Icon = BANNER_ICONS[tone]
  return (
    <div
      className={classes('qc-banner', tone !== 'info' && `is-${tone}`)}
      role={tone === 'danger' ? 'alert' : 'status'}
    >
      <Icon size={16} className="qc-icon" />
      <div>{children}</div>
      {action}
    </div>
  )
}
