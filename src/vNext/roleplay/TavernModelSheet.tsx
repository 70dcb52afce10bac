import { Check } from 'lucide-react'
import type { Model } from '../core/api/types'
import { useI18n } from '../core/i18n/LanguageProvider'
import {
  charsPerYuan,
  formatCharAmount,
  formatShortPrice,
  isModelUp,
  prettyModelName,
  priceTierSymbol,
  tokensPerCharFactor,
} from '../shell/kit/models'
import { classes, Sheet } from '../shell/kit/ui'
import { avatarInitials } from './tavern/avatarInitials'
import './tavern/modelSheet.css'
import { roleplayModelBlurb } from './tavernModels'

interface TavernModelSheetProps {
  readonly open: boolean
  readonly onClose: () => void
  readonly models: readonly Model[]
  readonly activeModelId: string | null | undefined
  readonly defaultModelId: string | null
  readonly onPickModel: (modelId: string) => void
  /** One line about each model, written by administrators. */
  readonly blurbs?: Readonly<Record<string, string>>
  /** Keeps the choice for later conversations. */
  readonly onRemember?: (modelId: string) => void
}

/** Which model tells the story. */
export function TavernModelSheet({
  open,
  onClose,
  models,
  activeModelId,
  defaultModelId,
  onPickModel,
  blurbs,
  onRemember,
}: TavernModelSheetProps) {
  const { t } = useI18n()
  const pick = (modelId: string) => {
    onPickModel(modelId)
    onRemember?.(modelId)
    onClose()
  }
  return (
    <Sheet open={open} onClose={onClose} title={t('更换模型')}>
      <p className="tav-models-lead">{t('换个模型，故事的味道就不同 · 下一回合起生效')}</p>
      <div className="tav-models" role="listbox" aria-label={t('更换模型')}>
        {models.map(model => (
          <ModelRow
            key={model.id}
            model={model}
            blurb={roleplayModelBlurb(model, blurbs)}
            isActive={model.id === activeModelId}
            isDefault={model.id === defaultModelId}
            onPick={() => pick(model.id)}
          />
        ))}
      </div>
      <div className="tav-models-print">
        <p>{t('选一次记一次：以后酒馆里的新对话都用它，除非你再换')}</p>
        <p>{t('酒馆只上适合角色扮演的模型，由平台甄选、持续更新')}</p>
        <p>{t('价签 = 花 1 元大约能写多少字，¥ 越多越贵；聊得越久每轮越贵，费用以账单为准')}</p>
      </div>
    </Sheet>
  )
}

interface ModelRowProps {
  readonly model: Model
  readonly blurb: string
  readonly isActive: boolean
  readonly isDefault: boolean
  readonly onPick: () => void
}

function ModelRow({ model, blurb, isActive, isDefault, onPick }: ModelRowProps) {
  const { t } = useI18n()
  const isUp = isModelUp(model)
  const outputPrice = model.outputPricePerMillionMicrounits
  const yuan = outputPrice / 1_000_000
  const chars = charsPerYuan(outputPrice, tokensPerCharFactor(model.id))
  const line = isUp ? blurb : '暂不可用'
  return (
    <button
      type="button"
      role="option"
      aria-selected={isActive}
      className={classes('tav-model', isActive && 'is-selected')}
      disabled={!isUp}
      onClick={onPick}
    >
      <i aria-hidden="true">{avatarInitials(model.displayName)}</i>
      <span className="tav-model-name">
        {prettyModelName(model.displayName, model.id)}
        {isDefault && <small>{t('默认')}</small>}
      </span>
      {line && <span className="tav-model-blurb">{t(line)}</span>}
      <span className="tav-model-price">
        <b>{priceTierSymbol(yuan)}</b>
        {chars
          ? t('¥1 ≈ 写 {out}', { out: formatCharAmount(chars) })
          : t('输出 ¥{y}/百万', { y: formatShortPrice(yuan) })}
      </span>
      {isActive && <Check size={18} className="qc-icon" />}
    </button>
  )
}
