import { useState } from 'react'
import type { AdminModel, UpstreamModels } from '../../../core/api/types'
import type { ApiError } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import type { AsyncResourceState } from '../../../shell/kit/data/useAsyncResource'
import { useToast } from '../../../shell/kit/ui'
import { NEW_ALIAS } from '../gateway/aliasRules'
import { isPriceGuardCode } from '../rules/priceFloor'
import type { PriceInput } from '../rules/pricePatch'
import { formOf, type ModelEditorForm, type ModelFormTexts } from './modelForm'
import { refusedPrice } from './pricePairs'
import { useModelSave } from './useModelSave'
import { type FormFault, validateModelForm } from './validateModelForm'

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
export interface PriceGuardPrompt extends Pick<ApiError, 'code' | 'message'> {
  readonly prices: PriceInput | null
}

type FieldName = keyof ModelFormTexts | typeof NEW_ALIAS

export type ModelEditorState = ReturnType<typeof useModelEditor>

export function useModelEditor({
  model: given = null,
  presetUpstream,
  existingIds,
  markupMicros,
  onSaved,
  reloadList,
}: ModelEditorProps) {
  const toast = useToast()
  // The list may load again meanwhile; the form goes on from the model that it was opened with.
  const [model] = useState(given)
  const [initial] = useState(() => formOf(model, presetUpstream ?? ''))
  const [form, setForm] = useState(initial)
  const [fault, setFault] = useState<string | null>(null)
  const [invalidField, setInvalidField] = useState<FormFault['field']>()
  const [priceGuard, setPriceGuard] = useState<PriceGuardPrompt | null>(null)
  /** Typed, but not added: aliases are stored apart from the form. */
  const [newAlias, setNewAlias] = useState('')
  /** The field that wants another look. Each time it does, it is a new object. */
  const [sought, setSought] = useState<{ readonly field: FieldName } | null>(null)

  const save = useModelSave({
    model,
    reloadList,
    onSaved: () => {
      toast(translate('模型已保存'))
      onSaved()
    },
    onPriceAccepted: () => setPriceGuard(null),
    onFail: ({ code, message }, { prices }) =>
      isPriceGuardCode(code) ? setPriceGuard({ code, message, prices }) : setFault(message),
  })

  const complain = ({ fault, field }: FormFault) => {
    setFault(fault)
    setInvalidField(field)
    if (field) setSought({ field })
  }

  /** Runs the checks and, when all is well, the save; `confirmed` lets the prices pass that were refused. */
  const submit = (confirmed: boolean) => {
    if (save.busy) return
    if (!confirmed) setPriceGuard(null)
    const meantPrices = confirmed && priceGuard ? priceGuard.prices : null
    const checked = validateModelForm(form, model, existingIds, meantPrices)
    if ('fault' in checked) return complain(checked)
    const alias = newAlias.trim()
    if (alias) {
      // It would be gone with the dialog.
      const fault = translate('别名「{alias}」还没有添加：先点「添加」，或清空那一格再保存', { alias })
      return complain({ fault, field: NEW_ALIAS })
    }
    setFault(null)
    setInvalidField(undefined)
    save.run(checked)
  }

  const choose = (fields: Partial<ModelEditorForm>) => {
    // It would be gone with the dialog, unsaved.
    if (save.busy) return
    setForm(current => ({ ...current, ...fields }))
    setFault(null)
  }

  return {
    model,
    form,
    fault,
    invalidField,
    priceGuard,
    newAlias,
    sought,
    isDirty: newAlias.trim() !== '' || JSON.stringify(form) !== JSON.stringify(initial),
    isSaving: save.busy,
    choose,
    /** For what is typed, and the status: also takes the mark off a field that was wrong. */
    edit: (fields: Partial<ModelFormTexts> | Pick<ModelEditorForm, 'status'>) => {
      choose(fields)
      setInvalidField(undefined)
    },
    typeAlias: (alias: string) => {
      if (save.busy) return
      setNewAlias(alias)
      setFault(null)
      setInvalidField(undefined)
    },
    submit,
    reconsiderPrice: () => {
      setPriceGuard(null)
      setSought({ field: refusedPrice(form, markupMicros) })
    },
  }
}
