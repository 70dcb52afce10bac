import { useLayoutEffect, useRef, useState } from 'react'
import type { AdminModel, UpstreamModels } from '../../../core/api/types'
import { useApi, useSession } from '../../../core/contexts'
import { type ApiError, createApiError, toApiError, wasAnswered } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { createActionKeys } from '../../../shell/kit/data/actionKeys'
import { onlyReading } from '../../../shell/kit/data/doubt'
import { hasDraft } from '../../../shell/kit/data/drafts'
import { changedNames } from '../../../shell/kit/data/mergeChanges'
import type { AsyncResourceState } from '../../../shell/kit/data/useAsyncResource'
import { type Editor, useEditor } from '../../../shell/kit/data/useEditor'
import { useToast } from '../../../shell/kit/ui'
import { isPriceGuardCode } from '../../shared/priceGuard'
import { initialPriceMode } from '../rules/capabilities'
import { amountsOf, createPriceConsent } from '../rules/priceConsent'
import { changesOf } from './changesOf'
import { MODEL_FIELDS } from './modelFields'
import {
  type FormFault,
  formFromUpstream,
  formOf,
  type ModelEditorForm,
  type ModelFormTexts,
} from './modelForm'
import { refusedPrice } from './pricePairs'
import { droppedShelf, putsOnSale, sendsAllowBelowCost, validateModelForm } from './validateModelForm'

/** In idempotency keys and drafts. */
export const MODEL_EDITOR = 'model-save'

export interface ModelEditorProps {
  /** The model to edit; none for a new one. */
  readonly model?: AdminModel | null
  /** The upstream name that a new model is made from. */
  readonly presetUpstream?: string | null
  /** Every id in the list as it is loaded. */
  readonly existingIds: readonly string[]
  readonly upstream: AsyncResourceState<UpstreamModels>
  /** The multiplier of the price floor, in micro-units. */
  readonly markupMicros: number
  readonly onClose: () => void
  readonly onSaved: () => void
  /** Loads the list again while the editor stays open. */
  readonly reloadList: () => void
}

/** The backend refuses a price until somebody says that it is meant. */
export type PriceGuardPrompt = Pick<ApiError, 'code' | 'message'>

export type ModelEditorState = ReturnType<typeof useModelEditor>

// With a status, because nothing has been written.
const refusal = (message: string) => createApiError({ code: 'CONFLICT', message, status: 409 })

export function useModelEditor({
  model = null,
  presetUpstream,
  existingIds,
  markupMicros,
  onSaved,
  reloadList,
}: ModelEditorProps) {
  const { admin } = useApi()
  const toast = useToast()
  const userId = useSession().user?.id
  // A list that is loaded later, or after the page went away, may hold the very model that is being made here.
  const [takenIds] = useState(() => (hasDraft(userId, MODEL_EDITOR) ? [] : existingIds))
  const [fault, setFault] = useState<string | null>(null)
  const [invalidField, setInvalidField] = useState<FormFault['field']>()
  /** The field that wants another look. Each time it does, it is a new object. */
  const [sought, setSought] = useState<{ readonly field: keyof ModelFormTexts } | null>(null)
  const [priceGuard, setPriceGuard] = useState<PriceGuardPrompt | null>(null)
  const [consent] = useState(createPriceConsent)
  const [renameKeys] = useState(() => createActionKeys('model-rename', 'unchanged'))
  /** The model as this editor opened or stored it. */
  const known = useRef(model)

  const mark = (field: FormFault['field']) => {
    setInvalidField(field)
    if (field) setSought({ field })
  }
  const complain = ({ fault, field }: FormFault) => {
    setFault(fault)
    mark(field)
  }

  const rename = async (oldId: string, newId: string) => {
    try {
      await admin.renameModel(oldId, newId, renameKeys.keyFor('', { oldId, newId }))
    } catch (failure) {
      const error = toApiError(failure)
      if (!wasAnswered(error)) throw error
      reloadList()
      const message = translate('其余修改已保存，改名失败：{reason}', { reason: error.message })
      // No refusal: a part of it was done.
      throw createApiError({ code: error.code, message, status: 500 })
    }
  }

  const editor: Editor<ModelEditorForm> = useEditor({
    name: MODEL_EDITOR,
    stored: model,
    idOf: ({ id }: AdminModel) => id,
    // Which prices are on show is one's own affair, whatever a colleague sells the model by.
    formOf: (stored: AdminModel | null) => ({ ...formOf(stored), priceMode: initialPriceMode(model) }),
    fields: MODEL_FIELDS,
    read: async ({ id }) => {
      const shelf = await admin.models()
      const find = (wanted: string) => shelf.find(item => item.id === wanted)
      // An attempt whose answer was lost may have renamed it.
      const found = find(id) ?? find(editor.form.id.trim())
      if (found) return found
      reloadList()
      throw refusal(translate('原模型已不在货架上（可能已被删除或改名），请关闭弹窗刷新列表后确认'))
    },
    findMade: async ({ id, displayName }) =>
      (await admin.models()).find(made => made.id === id.trim() && made.displayName === displayName.trim()),
    send: async ({ form, now, keyFor }) => {
      const isNewName = form.id.trim() !== now?.id
      const shelf = isNewName ? await onlyReading(admin.models()) : []
      const checked = validateModelForm(form, {
        model: now,
        opened: known.current,
        existingIds: shelf.map(({ id }) => id),
      })
      if ('fault' in checked) {
        mark(checked.field)
        throw refusal(checked.fault)
      }
      const { id, body } = checked
      const storedId = now?.id ?? id
      const changes = now ? changesOf(now, body) : body
      if (changes) {
        const isDropping = droppedShelf(form) !== null
        known.current = await consent.send(amountsOf({ ...now, ...changes }), isMeant => {
          const allowBelowCost = sendsAllowBelowCost(isMeant, isDropping, putsOnSale(now, body))
          const input = { ...changes, ...(allowBelowCost && { allowBelowCost }) }
          return admin.saveModel(storedId, input, keyFor({ storedId, input }))
        })
      }
      setPriceGuard(null)
      if (id !== storedId) await rename(storedId, id)
    },
    onSaved: () => {
      toast(translate('模型已保存'))
      onSaved()
    },
    onFail: ({ code, message }) => {
      if (!isPriceGuardCode(code)) return false
      setPriceGuard({ code, message })
      return true
    },
  })
  const { form, change } = editor

  useLayoutEffect(() => {
    if (presetUpstream) change(formFromUpstream(presetUpstream))
  }, [presetUpstream, change])

  /** Runs the checks and, when all is well, the save; `confirmed` lets the prices pass that were refused. */
  const submit = (confirmed: boolean) => {
    if (editor.busy) return
    if (confirmed) consent.give()
    else setPriceGuard(null)
    const checked = validateModelForm(form, { model, existingIds: takenIds })
    if ('fault' in checked) return complain(checked)
    const alias = form.newAlias.trim()
    if (alias) {
      // It would be gone with the dialog.
      const fault = translate('别名「{alias}」还没有添加：先点「添加」，或清空那一格再保存', { alias })
      return complain({ fault, field: 'newAlias' })
    }
    setFault(null)
    setInvalidField(undefined)
    editor.save()
  }

  const choose = (fields: Partial<ModelEditorForm>) => {
    // It would be gone with the dialog, unsaved.
    if (editor.busy) return
    change(fields)
    setFault(null)
  }

  return {
    ...editor,
    model,
    isChanged: presetUpstream
      ? changedNames(MODEL_FIELDS, { ...formOf(null), ...formFromUpstream(presetUpstream) }, form).length > 0
      : editor.isChanged,
    fault: fault ?? editor.error?.message,
    invalidField,
    priceGuard,
    sought,
    choose,
    /** For what is typed, and the status: also takes the mark off a field that was wrong. */
    edit: (fields: Partial<ModelFormTexts> | Pick<ModelEditorForm, 'status'>) => {
      choose(fields)
      setInvalidField(undefined)
    },
    submit,
    reconsiderPrice: () => {
      setPriceGuard(null)
      const refused = refusedPrice(form, model, markupMicros)
      if (!refused) return
      const { priceMode, field } = refused
      // A shelf that the model was to leave has its price locked.
      choose({ priceMode, providesSide: true })
      setSought({ field })
    },
  }
}
