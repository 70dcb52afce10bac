import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Checkbox } from '../../../shell/kit/ui'
import { formatMarkup } from '../rules/priceFloor'
import { TOKEN_RATES } from '../rules/rates'
import { FormText, StatusField } from './FormFields'
import { MarginHint } from './MarginHint'
import { MODEL_FIELDS } from './modelFields'
import type { ModelEditorState } from './useModelEditor'

interface TokenSectionProps {
  readonly editor: ModelEditorState
  readonly markupMicros: number
}

/** What a chat model costs per million tokens. */
export function TokenSection({ editor, markupMicros }: TokenSectionProps) {
  const { t } = useI18n()
  const { form } = editor
  return (
    <>
      <fieldset className="qc-admin-set">
        <div className="qc-admin-pair">
          {TOKEN_RATES.map(({ price: { field, placeholder } }) => (
            <FormText
              key={field}
              editor={editor}
              name={field}
              inputMode="decimal"
              placeholder={placeholder}
            />
          ))}
          <FormText editor={editor} name="contextWindow" inputMode="numeric" />
          <StatusField editor={editor} />
        </div>
        <p className="qc-hint">
          {t(
            '计费单位：百万 tokens。配了命中价后，同一次请求里命中上游缓存的输入按命中价计费，其余按未命中价；App 选择模型处会把两档价格标注在模型名下方，保存后 App 拉取模型列表即生效',
          )}
        </p>
        <p className="qc-hint">
          {t(
            '默认使用5分钟档。1小时仅限 /v1/messages 主动指定，需服务端开通已核实的专用线路；填价不等于开通。App聊天不提供1小时开关。',
          )}
        </p>
      </fieldset>
      <fieldset className="qc-admin-set">
        <legend>{t('成本（元/百万 tokens，仅管理台可见，选填）')}</legend>
        <div className="qc-admin-pair">
          {TOKEN_RATES.map(({ price, cost }) => (
            <FormText
              key={cost.field}
              editor={editor}
              name={cost.field}
              inputMode="decimal"
              placeholder="留空 = 未登记"
              hint={
                <MarginHint
                  priceRaw={form[price.field]}
                  costRaw={form[cost.field]}
                  unit={t('asu.unitMillionTokens')}
                  markupMicros={markupMicros}
                />
              }
            />
          ))}
        </div>
        <p className="qc-hint">
          {t(
            '登记后保存时做两道检查：售价低于成本、或低于保护价（成本 ×{n}，倍率取自价格同步设置）都会拦下二次确认。只改了的格子才写入，留空的原本未登记就照旧未登记',
            { n: formatMarkup(markupMicros) },
          )}
        </p>
      </fieldset>
      <fieldset className="qc-admin-set">
        <legend>{t('能力')}</legend>
        <div className="qc-admin-field">
          <Checkbox checked={form.vision} onChange={vision => editor.choose({ vision })}>
            {t(MODEL_FIELDS.vision.label)}
          </Checkbox>
          <p className="qc-hint">{t('勾选后该对话模型可接收用户上传的图片（多模态识图）')}</p>
        </div>
      </fieldset>
    </>
  )
}
