import type { UsageStatus } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes } from '../../shell/kit/ui'
import { API_KEY_STATUS_LABELS, type KeyDisplayStatus } from '../keys/keyStates'
import './consoleStatus.css'

/** A class of its own for what is neither good nor simply over. */
type StatusLook = 'is-bad' | 'is-neutral' | undefined

const REQUEST_STATUS_CHIPS = {
  succeeded: { label: '成功', look: undefined },
  failed: { label: '失败', look: 'is-bad' },
  cancelled: { label: '已停止', look: 'is-neutral' },
  refunded: { label: '已退款', look: 'is-neutral' },
} as const satisfies Record<UsageStatus, { label: string; look: StatusLook }>

const CONSOLE_KEY_STATUS_CLASSES = {
  active: undefined,
  disabled: 'is-neutral',
  expired: 'is-bad',
  exhausted: 'is-bad',
} as const satisfies Record<KeyDisplayStatus, StatusLook>

export function RequestStatus({ status }: { status: UsageStatus }) {
  return <ConsoleStatus {...REQUEST_STATUS_CHIPS[status]} />
}

export function KeyStatus({ status }: { status: KeyDisplayStatus }) {
  return <ConsoleStatus label={API_KEY_STATUS_LABELS[status]} look={CONSOLE_KEY_STATUS_CLASSES[status]} />
}

function ConsoleStatus({ label, look }: { label: string; look: StatusLook }) {
  const { t } = useI18n()
  return <span className={classes('qc-console-status', look)}>{t(label)}</span>
}
