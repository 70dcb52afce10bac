import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Switch } from '../../../shell/kit/ui'

interface SoundGroupProps {
  readonly isOn: boolean
  /** Null where the user decides. */
  readonly fixed: boolean | null
  readonly disabled: boolean
  readonly onChange: (isOn: boolean) => void
}

const noteOf = (fixed: boolean | null): string => {
  if (fixed === null) return '关掉只出画面。音频不额外收费，开与关是同一个价。'
  return fixed
    ? '该档位成片自带配音与音效，不提供开关；音频不额外收费。'
    : '该档位成片为无声视频，不提供开关；需要声音请更换档位。'
}

export function SoundGroup({ isOn, fixed, disabled, onChange }: SoundGroupProps) {
  const { t } = useI18n()
  return (
    <div className="qc-studio-group">
      {fixed === null ? (
        // biome-ignore lint/a11y/noLabelWithoutControl: the switch is inside
        <label className="qc-vid-audio-row">
          {t('生成配音与音效')}
          <Switch checked={isOn} disabled={disabled} onChange={onChange} />
        </label>
      ) : (
        <div className="qc-vid-audio-row">{t('生成配音与音效')}</div>
      )}
      <p className="qc-hint">{t(noteOf(fixed))}</p>
    </div>
  )
}
