import { useEffect, useRef } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Form } from '../../../shell/kit/ui'
import { EditorDialog } from '../../shared/EditorDialog'
import { ModelAliasSection } from '../gateway/ModelAliasSection'
import { sideShelfOf } from '../rules/sideShelves'
import { BillingModeField } from './BillingModeField'
import { FormText, MODEL_FORM } from './FormFields'
import './modelEditor.css'
import { PriceGuardPanel } from './PriceGuardPanel'
import { SideSection } from './SideSection'
import { TokenSection } from './TokenSection'
import { UpstreamField } from './UpstreamField'
import { type ModelEditorProps, useModelEditor } from './useModelEditor'

/** Puts a model on the shelf, or changes what the shelf says of it. */
export function ModelEditor(props: ModelEditorProps) {
  const { t } = useI18n()
  const { presetUpstream, upstream, markupMicros, onClose } = props
  const editor = useModelEditor(props)
  const { model, form, sought, priceGuard } = editor
  const shelf = sideShelfOf(form.priceMode)
  const fields = useRef<HTMLDivElement>(null)

  useEffect(() => {
    // The button is at the foot of a long form, the field may be at its head.
    if (sought) fields.current?.querySelector<HTMLElement>(`[data-field="${sought.field}"]`)?.focus()
  }, [sought])

  const title = model
    ? t('编辑模型 · {name}', { name: model.displayName })
    : presetUpstream
      ? t('上架岱衡模型 · {name}', { name: presetUpstream })
      : t('新增模型')

  return (
    <EditorDialog
      title={title}
      width={520}
      formId={MODEL_FORM}
      editor={editor}
      error={editor.fault}
      onClose={onClose}
    >
      <div ref={fields}>
        <fieldset className="qc-admin-set">
          <FormText
            editor={editor}
            name="id"
            placeholder="如 gpt-5.1"
            hint={model && t('改名立即生效：历史账单与会话引用自动跟随，旧调用名对 App/API 立即失效')}
          />
          {model && (
            <ModelAliasSection
              modelId={model.id}
              text={form.newAlias}
              invalid={editor.invalidField === 'newAlias'}
              onType={newAlias => editor.edit({ newAlias })}
            />
          )}
          <UpstreamField editor={editor} upstream={upstream} />
          <div className="qc-admin-pair">
            <FormText editor={editor} name="displayName" />
            <FormText editor={editor} name="vendor" placeholder="如 GPT、Anthropic、深度求索" />
          </div>
        </fieldset>
        <fieldset className="qc-admin-set">
          <BillingModeField editor={editor} />
        </fieldset>
        {shelf ? (
          <SideSection editor={editor} shelf={shelf} markupMicros={markupMicros} />
        ) : (
          <TokenSection editor={editor} markupMicros={markupMicros} />
        )}
        {priceGuard && (
          <PriceGuardPanel
            prompt={priceGuard}
            markupMicros={markupMicros}
            busy={editor.busy}
            onReconsider={editor.reconsiderPrice}
            onConfirm={() => editor.submit(true)}
          />
        )}
        <fieldset className="qc-admin-set">
          <FormText editor={editor} name="description" placeholder="如：通用推理与工具调用" />
        </fieldset>
      </div>
      <Form id={MODEL_FORM} onSubmit={() => editor.submit(false)} />
    </EditorDialog>
  )
}
