import { Sprout } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { StateBlock } from '../ui'
import { BarePage } from './BarePage'

/** Stands for a page whose area is still being built. */
export function PendingPage() {
  const { t } = useI18n()
  return (
    <BarePage>
      <StateBlock page icon={<Sprout size={24} className="qc-icon" />} title={t('敬请期待')} />
    </BarePage>
  )
}
