import { Check, Eye, Globe, Image, Lightbulb, type LucideIcon, Star } from 'lucide-react'
import { Fragment, type ReactNode } from 'react'
import type { Model, ModelCapability } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { isImageEditModel, isModelUp } from '../../shell/kit/models/modelKinds'
import {
  modelFriendlyPriceText,
  modelPriceTextNbsp,
  PRICE_SEPARATOR,
} from '../../shell/kit/models/priceTexts'
import { Chip, classes, IconButton, JoinDot, MODEL_STATUS_LABELS, StatusDot } from '../../shell/kit/ui'

interface CapabilityBadge {
  readonly capability: ModelCapability
  /** A text key. */
  readonly label: string
  readonly className: string
  readonly Icon: LucideIcon
}

const CAPABILITY_BADGES = [
  { capability: 'reasoning', label: '推理', className: 'is-reasoning', Icon: Lightbulb },
  { capability: 'vision', label: '视觉', className: 'is-vision', Icon: Eye },
  { capability: 'web_search', label: '联网', className: 'is-web', Icon: Globe },
  { capability: 'image', label: '生图', className: 'is-image', Icon: Image },
] as const satisfies readonly CapabilityBadge[]

interface ModelPickerRowProps {
  readonly model: Model
  readonly isActive: boolean
  readonly isFavorite: boolean
  /** Shows the model's id and its exact rates. */
  readonly showsId: boolean
  readonly onPick: () => void
  readonly onToggleFavorite: () => void
}

export function ModelPickerRow(props: ModelPickerRowProps) {
  const { model, isActive, isFavorite, showsId, onPick, onToggleFavorite } = props
  const { t } = useI18n()
  const { id, displayName: name, description, status, capabilities } = model
  const friendly = modelFriendlyPriceText(model)
  const exact = modelPriceTextNbsp(model)
  const isEstimate = friendly !== exact
  return (
    <div className="qc-mp-row">
      <button
        type="button"
        className={classes('qc-mp-pick', isActive && 'is-selected')}
        aria-pressed={isActive}
        disabled={!isModelUp(model)}
        onClick={onPick}
      >
        {isActive && <Check size={18} className="qc-icon qc-mp-check" />}
        <span className="qc-mp-name">
          {status !== 'available' && <StatusDot status={status} />}
          {name}
          {showsId && <code>{id}</code>}
          {CAPABILITY_BADGES.filter(({ capability }) => capabilities.includes(capability)).map(
            ({ capability, label, className, Icon }) => (
              <span key={capability} className={`qc-mp-badge ${className}`} title={t(label)}>
                <Icon size={14} className="qc-icon" aria-label={t(label)} role="img" />
              </span>
            ),
          )}
          {isImageEditModel(model) && <Chip tone="neutral">{t('改图')}</Chip>}
          {status !== 'available' && (
            <Chip tone={status === 'degraded' ? 'warn' : 'neutral'}>{t(MODEL_STATUS_LABELS[status])}</Chip>
          )}
        </span>
        {description && <span className="qc-mp-desc">{t(description)}</span>}
        <span className="qc-model-pricing">{renderPriceSegments(friendly, isEstimate)}</span>
        {showsId && isEstimate && (
          <span className="qc-model-pricing">
            {renderPriceSegments(t('精确牌价 · {text}', { text: exact }), false)}
          </span>
        )}
      </button>
      <IconButton
        className="qc-mp-star"
        label={t(isFavorite ? '取消收藏 {name}' : '收藏 {name}', { name })}
        aria-pressed={isFavorite}
        onClick={onToggleFavorite}
      >
        <Star size={18} className="qc-icon" />
      </IconButton>
    </div>
  )
}

/** The parts of a price text, so that lines break between them. */
function renderPriceSegments(text: string, marksLead: boolean): ReactNode {
  return text.split(PRICE_SEPARATOR).map((segment, index) => (
    <Fragment key={segment}>
      {index > 0 && <JoinDot />}
      <span className={classes('qc-model-pricing-seg', marksLead && index === 0 && 'is-lead')}>
        {segment}
      </span>
    </Fragment>
  ))
}
