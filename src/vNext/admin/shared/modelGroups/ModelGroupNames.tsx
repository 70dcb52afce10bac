import type { NamedRef } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'

/** The groups that an account is bound to; without any it may use all public ones. */
export function ModelGroupNames({ groups }: { readonly groups: readonly NamedRef[] }) {
  const { t } = useI18n()
  if (groups.length === 0) return <span className="qc-dim">{t('不限')}</span>
  const names = groups.map(({ name }) => t(name)).join(t('、'))
  return <span title={names}>{names}</span>
}
