import { Check } from 'lucide-react'
import type { Model } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatMoney } from '../../../shell/kit/format'
import { classes, Sheet } from '../../../shell/kit/ui'
import '../../../shell/kit/ui/picks.css'

interface VideoModelSheetProps {
  readonly open: boolean
  readonly models: readonly Model[]
  readonly activeId: string
  readonly onPick: (modelId: string) => void
  readonly onClose: () => void
}

export function VideoModelSheet({ open, models, activeId, onPick, onClose }: VideoModelSheetProps) {
  const { t } = useI18n()
  const pick = (modelId: string) => {
    onPick(modelId)
    onClose()
  }
  return (
    <Sheet open={open} title={t('选择视频模型')} onClose={onClose}>
      <div className="qc-picks qc-vid-models">
        {models.map(({ id, displayName, description, videoPricePerSecondMicrounits }) => (
          <button
            key={id}
            type="button"
            aria-pressed={id === activeId}
            className={classes('qc-pick', id === activeId && 'is-selected')}
            onClick={() => pick(id)}
          >
            <span>
              {displayName}
              <output>{t('{price}/秒', { price: formatMoney(videoPricePerSecondMicrounits ?? 0) })}</output>
            </span>
            {description && <small>{t(description)}</small>}
            <Check size={18} className="qc-icon" />
          </button>
        ))}
      </div>
    </Sheet>
  )
}
