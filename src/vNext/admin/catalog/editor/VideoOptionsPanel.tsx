import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Checkbox, Field, Select, TextInput } from '../../../shell/kit/ui'
import { QuietLabel } from '../../shared/QuietLabel'
import type { VideoOptions } from '../rules/videoOptions'
import { MODEL_FORM } from './FormFields'

const RATIOS: readonly { value: VideoOptions['ratio']; label: string }[] = [
  { value: 'free', label: '七值全开（Seedance 族白名单）' },
  { value: 'basic', label: '基础三值 16:9 / 9:16 / 1:1（video-ratio-basic）' },
  { value: 'fixed', label: '仅自动（video-ratio-fixed）' },
]

const AUDIO: readonly { value: VideoOptions['audio']; label: string }[] = [
  { value: 'user', label: '用户可选开关' },
  { value: 'on', label: '恒有声（video-audio-fixed）' },
  { value: 'off', label: '恒无声（video-audio-fixed + video-audio-off）' },
]

const SECONDS = [
  { name: 'secondsMin', label: '最短时长（秒）', placeholder: '留空=4', inputMode: 'numeric' },
  { name: 'secondsDefault', label: '默认时长（秒）', placeholder: '留空=跟随最短', inputMode: 'numeric' },
  // With commas, which a numeric keyboard does not have.
  { name: 'secondsOnly', label: '时长枚举（秒）', placeholder: '如 5,10；留空=连续', inputMode: 'text' },
] as const

interface VideoOptionsPanelProps {
  readonly bits: VideoOptions
  readonly disabled: boolean
  readonly onChange: (changed: Partial<VideoOptions>) => void
}

/** What the video page offers for a model. */
export function VideoOptionsPanel({ bits, disabled, onChange }: VideoOptionsPanelProps) {
  const { t } = useI18n()
  const translated = <Option extends { label: string }>(options: readonly Option[]) =>
    options.map(option => ({ ...option, label: t(option.label) }))
  return (
    <fieldset className="qc-model-video" disabled={disabled}>
      <legend>{t('视频细能力位（图生 / 画幅 / 音频 / 时长）')}</legend>
      <p className="qc-hint">
        {t(
          '决定用户端视频页的入口与选项，须与上游实测契约一致——挂错位用户会撞上游报错或丢选项。保存即生效并写入审计；拿不准就保持原样',
        )}
      </p>
      <div className="qc-model-checks">
        <Checkbox
          checked={bits.imageRef}
          onChange={imageRef =>
            onChange(imageRef ? { imageRef } : { imageRef, imageOnly: false, ratioImageAuto: false })
          }
        >
          {t('支持参考图图生（video-image-ref，须经真钱验证）')}
        </Checkbox>
        <Checkbox
          checked={bits.imageOnly}
          onChange={imageOnly => onChange(imageOnly ? { imageOnly, imageRef: true } : { imageOnly })}
        >
          {t('图生专享（video-image-only：没有文生模型，用户端进档即锁图生）')}
        </Checkbox>
        <Checkbox
          checked={bits.ratioImageAuto}
          disabled={!bits.imageRef}
          onChange={ratioImageAuto => onChange({ ratioImageAuto })}
        >
          {t(
            '图生画幅跟随参考图（video-ratio-image-auto：图生模式只许「自动」——kie 可灵族图生契约没有画幅字段）',
          )}
        </Checkbox>
      </div>
      <div className="qc-admin-pair qc-model-choices">
        <Field className="qc-admin-field" label={<QuietLabel text={t('画幅（文生侧）')} />}>
          <Select
            small
            value={bits.ratio}
            options={translated(RATIOS)}
            onChange={ratio => onChange({ ratio })}
          />
        </Field>
        <Field className="qc-admin-field" label={t('音频')}>
          <Select
            small
            value={bits.audio}
            options={translated(AUDIO)}
            onChange={audio => onChange({ audio })}
          />
        </Field>
      </div>
      <div className="qc-admin-pair qc-model-seconds">
        {SECONDS.map(({ name, label, placeholder, inputMode }) => (
          <Field key={name} className="qc-admin-field" label={<QuietLabel text={t(label)} />}>
            <TextInput
              small
              form={MODEL_FORM}
              value={bits[name]}
              placeholder={t(placeholder)}
              title={t(placeholder)}
              inputMode={inputMode}
              autoComplete="off"
              onChange={text => onChange({ [name]: text })}
            />
          </Field>
        ))}
      </div>
    </fieldset>
  )
}
