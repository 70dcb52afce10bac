import type { ReactNode } from 'react'
import { classes } from './classes'
import './kpi.css'

interface KpiProps {
  readonly label: ReactNode
  readonly value: ReactNode
  readonly sub?: ReactNode
  readonly tone?: 'warn' | 'danger' | undefined
  readonly onClick?: (() => void) | undefined
}

/** One key figure; with `onClick` it opens what lies behind it. */
export function Kpi({ label, value, sub, tone, onClick }: KpiProps) {
  const content = (
    <>
      <span className="qc-kpi-label">{label}</span>
      <b className="qc-kpi-value">{value}</b>
      {sub && <span className="qc-kpi-sub">{sub}</span>}
    </>
  )
  const look = classes('qc-kpi', tone && `is-${tone}`)
  if (!onClick) return <div className={look}>{content}</div>
  return (
    <button type="button" className={`${look} qc-kpi-btn`} onClick={onClick}>
      {content}
    </button>
  )
}
