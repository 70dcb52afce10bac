import { useId } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatBytes } from '../../../shell/kit/format'
import { Field, Form, Select, Switch, TextArea, TextInput } from '../../../shell/kit/ui'
import { ChoiceField } from '../../shared/ChoiceField'
import { EditorDialog } from '../../shared/EditorDialog'
import { QuietLabel } from '../../shared/QuietLabel'
import { SampleMediaField } from './SampleMediaField'
import './sampleEditor.css'
import { MAX_PROMPT, MAX_TIER_NAME, MAX_TITLE, ratioWord, SAMPLE_MODES, SAMPLE_RATIOS } from './sampleForm'
import { mediaSlots } from './sampleMedia'
import { type SampleEditor, type SampleEditorOptions, useSampleEditor } from './useSampleEditor'

const FORM_ID = 'video-sample'

interface VideoSampleEditorProps extends SampleEditorOptions {
  readonly onClose: () => void
}

/** Open while it is mounted. */
export function VideoSampleEditor({ onClose, ...options }: VideoSampleEditorProps) {
  const { t } = useI18n()
  const editor = useSampleEditor(options)
  const { sample } = options
  return (
    <EditorDialog
      title={sample ? t('编辑样品 · {title}', { title: sample.title }) : t('新增视频样品')}
      width={520}
      formId={FORM_ID}
      editor={editor}
      isLocked={editor.isLocked}
      onClose={onClose}
    >
      <Form id={FORM_ID} onSubmit={editor.save}>
        {/* What is typed while the sample is on its way would be lost. */}
        <fieldset className="qc-admin-set" disabled={editor.busy}>
          <SampleFields editor={editor} />
        </fieldset>
      </Form>
      <SampleMedia sample={sample} editor={editor} />
    </EditorDialog>
  )
}

function SampleFields({ editor: { form, change } }: { readonly editor: SampleEditor }) {
  const { t } = useI18n()
  const audioId = useId()
  const typed = (name: 'title' | 'prompt' | 'modelId' | 'modelDisplayName' | 'duration' | 'sortOrder') => ({
    value: form[name],
    onChange: (text: string) => change({ [name]: text }),
  })
  const trimmed = (name: 'title' | 'prompt' | 'modelDisplayName') => ({
    ...typed(name),
    onBlur: () => {
      const text = form[name].trim()
      if (text !== form[name]) change({ [name]: text })
    },
  })
  return (
    <>
      <Field
        className="qc-admin-field"
        label={t('标题')}
        hint={t('{n}/{max} 字 · 陈列在样品卡上', { n: form.title.length, max: MAX_TITLE })}
      >
        <TextInput
          small
          autoComplete="off"
          maxLength={MAX_TITLE}
          placeholder={t('如：雪夜路灯下的猫')}
          {...trimmed('title')}
        />
      </Field>
      <Field
        className="qc-admin-field"
        label={t('提示词')}
        hint={t('{n}/{max} 字', { n: form.prompt.length, max: MAX_PROMPT })}
      >
        <TextArea
          className="is-sm qc-sample-prompt"
          rows={4}
          maxLength={MAX_PROMPT}
          placeholder={t('生成这段成片用的完整提示词；「试一试」会原样回填到创作区')}
          {...trimmed('prompt')}
        />
      </Field>
      <ChoiceField
        label={t('玩法')}
        hint={t('文生=纯提示词的演示；续接=带上一段参考视频的演示（编辑时在下方补传参考视频）')}
        options={[
          { value: 'text_to_video', label: t(SAMPLE_MODES.text_to_video) },
          { value: 'video_ref', label: t(SAMPLE_MODES.video_ref) },
        ]}
        value={form.mode}
        onChange={mode => change({ mode })}
      />
      <div className="qc-admin-pair">
        <Field
          className="qc-admin-field"
          label={<QuietLabel text={t('档位 id（选填）')} />}
          hint={t('填货架档位 id，「试一试」会按它切档；留空只回填参数')}
        >
          <TextInput
            small
            autoComplete="off"
            autoCapitalize="none"
            spellCheck={false}
            placeholder={t('如 video-fast')}
            {...typed('modelId')}
          />
        </Field>
        <Field className="qc-admin-field" label={t('档位显示名')} hint={t('陈列徽标用它，不随货架下架变化')}>
          <TextInput
            small
            autoComplete="off"
            maxLength={MAX_TIER_NAME}
            placeholder={t('如：快速档')}
            {...trimmed('modelDisplayName')}
          />
        </Field>
        <Field
          className="qc-admin-field"
          label={<QuietLabel text={t('时长（秒）')} />}
          hint={t('1–60 的整数')}
        >
          <TextInput small inputMode="numeric" autoComplete="off" {...typed('duration')} />
        </Field>
        <Field
          className="qc-admin-field"
          label={t('比例')}
          hint={t('与创作区八选一致；「自动」= 按档位默认出片')}
        >
          <Select
            small
            options={SAMPLE_RATIOS.map(value => ({ value, label: t(ratioWord(value)) }))}
            value={form.ratio}
            onChange={ratio => change({ ratio })}
          />
        </Field>
        <div className="qc-admin-field qc-sample-audio">
          <label htmlFor={audioId}>{t('生成音频')}</label>
          <Switch
            id={audioId}
            label={t('生成音频')}
            checked={form.generateAudio}
            onChange={generateAudio => change({ generateAudio })}
          />
          <p className="qc-hint">{t('「试一试」回填参数时是否带声音')}</p>
        </div>
        <Field className="qc-admin-field" label={t('排序号')} hint={t('数字小的排前面')}>
          <TextInput small inputMode="numeric" autoComplete="off" {...typed('sortOrder')} />
        </Field>
      </div>
    </>
  )
}

/** The media of a sample; a new one has none before it is saved. */
function SampleMedia({
  sample,
  editor,
}: Pick<SampleEditorOptions, 'sample'> & { readonly editor: SampleEditor }) {
  const { t } = useI18n()
  if (!sample) {
    return (
      <p className="qc-sample-next">
        {t('保存后先隐藏陈列；回列表点该行「编辑」上传成片与封面，传好成片才能上架。')}
      </p>
    )
  }
  return (
    <section className="qc-sample-media">
      <h3>{t('媒体素材')}</h3>
      <p>{t('选完文件立即上传（不用点保存）；同槽位重传直接覆盖')}</p>
      <ul>
        {mediaSlots(editor.form.mode).map(({ kind, label, accept, uploaded }) => {
          const bytes = sample[`${kind}Bytes`]
          return (
            <SampleMediaField
              key={kind}
              label={t(label)}
              isThere={Boolean(sample[`${kind}Mime`])}
              size={bytes ? formatBytes(bytes) : null}
              accept={accept}
              busy={editor.uploadingKind === kind}
              disabled={editor.isLocked}
              onFile={file => editor.upload({ sampleId: sample.id, kind, uploaded, file })}
            />
          )
        })}
      </ul>
    </section>
  )
}
