import type { CSSProperties } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { classes } from '../../../shell/kit/ui'
import { useOptionKeys } from '../../../shell/kit/ui/useOptionKeys'
import { StudioGroup } from '../../shared/StudioGroup'
import type { RatioChoice, VideoRatioOption } from '../rules/videoFrame'
import { aspectRatioOfSize } from '../works/VideoFrame'

interface RatioGroupProps {
  readonly ratio: RatioChoice
  readonly options: readonly VideoRatioOption[]
  readonly isImageToVideo: boolean
  readonly disabled: boolean
  readonly onChange: (ratio: RatioChoice) => void
}

const AUTO = 'auto'
/** How wide the free frames are drawn. */
const FREE_RATIO = 1.3

/** Ratios are drawn, not only named. */
export function RatioGroup({ ratio, options, isImageToVideo, disabled, onChange }: RatioGroupProps) {
  const { t } = useI18n()
  const title = t('画幅比例')
  const chips = options.map(option => ({
    ...option,
    ratio: option.value,
    value: option.value ?? AUTO,
    disabled,
  }))
  const pick = (value: string) => onChange(options.find(option => option.value === value)?.value ?? null)
  const { group, onKeyDown, tabIndexOf } = useOptionKeys<string>(chips, ratio ?? AUTO, pick)

  const chosen = options.find(({ value }) => value === ratio)
  const followsImage = ratio === 'adaptive' && isImageToVideo
  const hintOf = ({ value, hint }: VideoRatioOption) => {
    if (value === null) return null
    return t(value === 'adaptive' ? (isImageToVideo ? '随参考图' : '随内容') : hint)
  }
  return (
    <StudioGroup title={title} value={t(followsImage ? '跟随参考图' : (chosen?.hint ?? '由模型决定'))}>
      <div
        ref={group}
        className="qc-vid-ratio-presets"
        role="radiogroup"
        aria-label={title}
        onKeyDown={onKeyDown}
      >
        {options.map((option, index) => {
          const { value, label, hint } = option
          const isFree = value === null || value === 'adaptive'
          const shape = isFree ? FREE_RATIO : aspectRatioOfSize(value)
          const subLabel = hintOf(option)
          const chip = chips[index]
          return (
            // biome-ignore lint/a11y/useSemanticElements: a radio input cannot hold a drawing
            <button
              key={label}
              type="button"
              role="radio"
              aria-checked={value === ratio}
              title={t(hint)}
              className={classes(isFree && 'is-free', shape < 1 && 'is-tall', value === ratio && 'is-active')}
              style={{ '--r': shape } as CSSProperties}
              disabled={disabled}
              tabIndex={chip && tabIndexOf(chip)}
              onClick={() => onChange(value)}
            >
              <i />
              <span>{isFree ? t(label) : label}</span>
              {subLabel && <small>{subLabel}</small>}
            </button>
          )
        })}
      </div>
    </StudioGroup>
  )
}
