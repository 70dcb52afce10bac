import { useI18n } from '../../../core/i18n/LanguageProvider'
import { SegmentedControl, Slider } from '../../../shell/kit/ui'
import { StudioGroup } from '../../shared/StudioGroup'
import { clampVideoSeconds, type VideoSecondsRules } from '../rules/videoSeconds'

interface SecondsGroupProps {
  readonly seconds: number
  readonly rules: VideoSecondsRules
  readonly disabled: boolean
  readonly onChange: (seconds: number) => void
}

export function SecondsGroup({ seconds, rules, disabled, onChange }: SecondsGroupProps) {
  const { t } = useI18n()
  const title = t('视频时长')
  const value = t('{n} 秒', { n: seconds })
  const { minSeconds, maxSeconds, step, presets, allowedSeconds } = rules
  return (
    <StudioGroup title={title} value={value}>
      <SegmentedControl
        block
        className="qc-vid-seclen-presets"
        label={title}
        options={presets.map(n => ({ value: String(n), label: t('{n} 秒', { n }), disabled }))}
        value={String(seconds)}
        onChange={preset => onChange(Number(preset))}
      />
      {maxSeconds > minSeconds && (
        <Slider
          label={title}
          valueText={value}
          value={seconds}
          min={minSeconds}
          max={maxSeconds}
          step={step}
          disabled={disabled}
          onChange={next => onChange(clampVideoSeconds(next, rules))}
        />
      )}
      {allowedSeconds && (
        <p className="qc-hint">{t('该档时长仅支持 {list} 秒', { list: allowedSeconds.join(' / ') })}</p>
      )}
    </StudioGroup>
  )
}
