import { ShieldAlert } from 'lucide-react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BusyButton, Button, classes } from '../../../shell/kit/ui'
import { formatMarkup } from '../rules/priceFloor'
import type { PriceGuardPrompt } from './useModelEditor'

interface PriceGuardPanelProps {
  readonly prompt: PriceGuardPrompt
  readonly markupMicros: number
  readonly busy: boolean
  readonly onReconsider: () => void
  readonly onConfirm: () => void
}

/** The backend found a price too low: it stays refused until somebody says that it is meant. */
export function PriceGuardPanel({
  prompt,
  markupMicros,
  busy,
  onReconsider,
  onConfirm,
}: PriceGuardPanelProps) {
  const { t } = useI18n()
  const isFloor = prompt.code === 'PRICE_BELOW_FLOOR'
  return (
    <div className={classes('qc-admin-guard', !isFloor && 'is-danger')} role="alert">
      <ShieldAlert size={17} className="qc-icon" />
      <p>{prompt.message}</p>
      <div>
        <Button small disabled={busy} onClick={onReconsider}>
          {t('回去改价')}
        </Button>
        <BusyButton small variant="danger" busy={busy} onClick={onConfirm}>
          {isFloor
            ? t('明知低于保护价（成本 ×{n}），仍要保存', { n: formatMarkup(markupMicros) })
            : t('明知亏本，仍要保存')}
        </BusyButton>
      </div>
    </div>
  )
}
