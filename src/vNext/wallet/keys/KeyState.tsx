import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes } from '../../shell/kit/ui'
import './keyState.css'
import { API_KEY_STATUS_LABELS, type KeyDisplayStatus } from './keyStates'

interface KeyStateProps {
  readonly state: KeyDisplayStatus
  /** The dot alone, named by the state. */
  readonly dotOnly?: boolean
}

export function KeyState({ state, dotOnly = false }: KeyStateProps) {
  const { t } = useI18n()
  const label = t(API_KEY_STATUS_LABELS[state])
  const className = classes('qc-state', state !== 'active' && `is-${state}`)
  if (dotOnly) return <span className={className} role="img" aria-label={label} title={label} />
  return <span className={className}>{label}</span>
}
