import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Checkbox, Field, Select } from '../../../shell/kit/ui'
import { QuietLabel } from '../../shared/QuietLabel'
import { FormText } from './FormFields'
import { MODEL_FIELDS, VIDEO_AUDIO, VIDEO_RATIOS } from './modelFields'
import type { ModelEditorState } from './useModelEditor'

const SECONDS = [
  { name: 'secondsMin', placeholder: '留空=4', inputMode: 'numeric' },
  { name: 'secondsDefault', placeholder: '留空=跟随最短', inputMode: 'numeric' },
  // With commas, which a numeric keyboard does not have.
  { name: 'secondsOnly', placeholder: '如 5,10；留空=连续', inputMode: 'text' },
] as const

interface VideoOptionsPanelProps {
  readonly editor: ModelEditorState
  readonly disabled: boolean
}

/** What the video page offers for a model. */
export function VideoOptionsPanel({ editor, disabled }: VideoOptionsPanelProps) {
  const { t } = useI18n()
  const { form, choose } = editor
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
          checked={form.imageRef}
          onChange={imageRef =>
            choose(imageRef ? { imageRef } : { imageRef, imageOnly: false, ratioImageAuto: false })
          }
        >
          {t(MODEL_FIELDS.imageRef.label)}
        </Checkbox>
        <Checkbox
          checked={form.imageOnly}
          onChange={imageOnly => choose(imageOnly ? { imageOnly, imageRef: true } : { imageOnly })}
        >
          {t(MODEL_FIELDS.imageOnly.label)}
        </Checkbox>
        <Checkbox
          checked={form.ratioImageAuto}
          disabled={!form.imageRef}
          onChange={ratioImageAuto => choose({ ratioImageAuto })}
        >
          {t(MODEL_FIELDS.ratioImageAuto.label)}
        </Checkbox>
      </div>
      <div className="qc-admin-pair qc-model-choices">
        <Field className="qc-admin-field" label={<QuietLabel text={t(MODEL_FIELDS.ratio.label)} />}>
          <Select
            small
            value={form.ratio}
            options={translated(VIDEO_RATIOS)}
            onChange={ratio => choose({ ratio })}
          />
        </Field>
        <Field className="qc-admin-field" label={t(MODEL_FIELDS.audio.label)}>
          <Select
            small
            value={form.audio}
            options={translated(VIDEO_AUDIO)}
            onChange={audio => choose({ audio })}
          />
        </Field>
      </div>
      <div className="qc-admin-pair qc-model-seconds">
        {SECONDS.map(seconds => (
          <FormText key={seconds.name} editor={editor} title={t(seconds.placeholder)} {...seconds} />
        ))}
      </div>
    </fieldset>
  )
}
