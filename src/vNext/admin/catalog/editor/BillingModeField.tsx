import type { AdminModel } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatMoney } from '../../../shell/kit/format'
import { classes } from '../../../shell/kit/ui'
import { ChoiceField } from '../../shared/ChoiceField'
import { hasChatCapability } from '../rules/capabilities'
import { BILLING_MODES, SIDE_SHELVES, type SideShelf } from '../rules/sideShelves'
import { MODEL_FIELDS } from './modelFields'
import type { ModelEditorState } from './useModelEditor'

/** Which of a model's prices are edited: one kind at a time. */
export function BillingModeField({ editor }: { readonly editor: ModelEditorState }) {
  const { t } = useI18n()
  const { model, form } = editor
  const otherShelves =
    model && form.priceMode === 'token'
      ? SIDE_SHELVES.filter(({ cap }) => model.capabilities.includes(cap))
      : []
  return (
    <>
      <ChoiceField
        label={t(MODEL_FIELDS.priceMode.label)}
        options={BILLING_MODES.map(({ mode, label }) => ({ value: mode, label: t(label) }))}
        value={form.priceMode}
        onChange={priceMode => editor.choose({ priceMode, providesSide: true })}
        hint={t(
          '对话模型按 token 用量计费；文生图按次（每张图）、生成视频按秒、配音按千字计费——保存时只写入当前方式的价格字段',
        )}
      />
      {model && otherShelves.map(shelf => <OtherShelfNote key={shelf.mode} model={model} shelf={shelf} />)}
    </>
  )
}

/** What a save by tokens means for a media shelf that the model is on as well. */
function OtherShelfNote({ model, shelf }: { readonly model: AdminModel; readonly shelf: SideShelf }) {
  const { t } = useI18n()
  const price = shelf.priceOf(model)
  const isChat = hasChatCapability(model)
  const text = !isChat
    ? '这条原本是纯{cap}档：按 token 保存会给它加上聊天能力、一并上架到聊天货架（{priceName}与{cap}能力原样保留）。只想改{priceName}请切回「{tab}」'
    : price
      ? '该模型同时挂着{cap}能力（{price}/{unit}）：本次保存原样保留这个价格，也不会把它从{where}里摘下来；要改这一维的价或不再提供它，请切到「{tab}」'
      : '该模型挂着{cap}能力但还没定{priceName}，{where}里选不到它；要定价请切到「{tab}」——那张表只写{priceName}，聊天价与聊天货架位置原样保留'
  return (
    <p className={classes('qc-hint', !isChat && 'is-danger')}>
      {t(text, {
        cap: t(shelf.capName),
        price: formatMoney(price ?? 0),
        unit: t(shelf.unit),
        where: t(shelf.where),
        tab: t(shelf.tab),
        priceName: t(shelf.priceName),
      })}
    </p>
  )
}
