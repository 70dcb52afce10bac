import { useMemo, useRef, useState } from 'react'
import type { AdminModel, ModelInput, UpstreamModels } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { type ApiError, createApiError, toApiError } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { createActionKeys } from '../../../shell/data/actionKeys'
import { useAction } from '../../../shell/data/useAction'
import type { AsyncResourceState } from '../../../shell/data/useAsyncResource'
import { useToast } from '../../../shell/ui'
import { isPriceGuardCode } from '../rules/priceFloor'
import { changedMeanwhile } from './changedMeanwhile'
import { formOf, type ModelEditorForm, type ModelFormTexts } from './modelForm'
import { saveTarget } from './saveTarget'
import {
  type CheckedModel,
  type FormFault,
  ID_ON_SHELF,
  ID_TAKEN,
  validateModelForm,
} from './validateModelForm'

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

const refusal = (message: string) => createApiError({ code: 'CONFLICT', message })

export function useModelEditor({
  model: given = null,
  presetUpstream,
  existingIds,
  onSaved,
  reloadList,
}: ModelEditorProps) {
  const api = useApi()
  const toast = useToast()
  // The list may load again meanwhile; the form goes on from the model that it was opened with.
  const [model] = useState(given)
  const [initial] = useState(() => formOf(model, presetUpstream ?? ''))
  const [form, setForm] = useState(initial)
  const [fault, setFault] = useState<string | null>(null)
  const [invalidField, setInvalidField] = useState<FormFault['field']>()
  const [priceGuard, setPriceGuard] = useState<PriceGuardPrompt | null>(null)
  const saveKeys = useMemo(() => createActionKeys('model-save', 'unchanged'), [])
  const renameKeys = useMemo(() => createActionKeys('model-rename', 'unchanged'), [])
  const lastSeen = useRef<AdminModel | null>(model)
  const unansweredId = useRef<string | null>(null)

  /** Looks at the shelf as it is now, so that the save neither overwrites nor revives anything unseen. */
  const findTarget = async ({ id, body }: CheckedModel) => {
    const shelf = await api.admin.models()
    // A new model whose answer was lost may be there already: it is the one being saved.
    const ids = shelf.map(item => item.id).filter(known => known !== unansweredId.current)
    const target = saveTarget(ids, model?.id ?? null, id)
    if (target.kind === 'on-shelf') throw refusal(translate(ID_ON_SHELF))
    if (target.kind === 'taken') throw refusal(translate(ID_TAKEN))
    if (target.kind === 'gone') {
      reloadList()
      throw refusal(translate('原模型已不在货架上（可能已被删除或改名），请关闭弹窗刷新列表后确认'))
    }
    const current = shelf.find(item => item.id === target.id)
    const changed = current && lastSeen.current ? changedMeanwhile(lastSeen.current, current, body) : []
    if (current && changed.length > 0) {
      lastSeen.current = current
      reloadList()
      const fields = changed.map(field => translate(field)).join(translate('、'))
      throw refusal(
        translate('这条模型在你打开后被改过：{fields}。再按一次「保存」就以这张表为准', { fields }),
      )
    }
    return target
  }

  const store = async (id: string, body: ModelInput) => {
    if (!model) unansweredId.current = id
    try {
      lastSeen.current = await api.admin.saveModel(id, body, saveKeys.keyFor('', { id, ...body }))
    } catch (failure) {
      const { status = 0 } = toApiError(failure)
      if (status >= 400 && status < 500) unansweredId.current = null
      throw failure
    }
  }

  const save = useAction({
    send: async (checked: CheckedModel) => {
      const { id, renameTo } = await findTarget(checked)
      await store(id, checked.body)
      setPriceGuard(null)
      if (renameTo === null) return
      try {
        const names = { oldId: id, newId: renameTo }
        await api.admin.renameModel(id, renameTo, renameKeys.keyFor('', names))
      } catch (failure) {
        reloadList()
        const reason = toApiError(failure).message
        throw refusal(translate('其余修改已保存，改名失败：{reason}', { reason }))
      }
    },
    onDone: () => {
      toast(translate('模型已保存'))
      onSaved()
    },
    onFail: error => {
      if (isPriceGuardCode(error.code)) setPriceGuard(error)
      else setFault(error.message)
      return true
    },
  })

  /** Runs the checks and, when all is well, the save; `confirmed` lets prices below cost pass. */
  const submit = (confirmed: boolean) => {
    if (save.busy) return
    if (!confirmed) setPriceGuard(null)
    const checked = validateModelForm(form, model, existingIds, confirmed)
    const isFaulty = 'fault' in checked
    setFault(isFaulty ? checked.fault : null)
    setInvalidField(isFaulty ? checked.field : undefined)
    if (!isFaulty) save.run(checked)
  }

  const choose = (fields: Partial<ModelEditorForm>) => {
    setForm(current => ({ ...current, ...fields }))
    setFault(null)
  }

  return {
    model,
    form,
    fault,
    invalidField,
    priceGuard,
    isDirty: JSON.stringify(form) !== JSON.stringify(initial),
    isSaving: save.busy,
    choose,
    /** For what is typed, and the status: also takes the mark off a field that was wrong. */
    edit: (fields: Partial<ModelFormTexts> | Pick<ModelEditorForm, 'status'>) => {
      choose(fields)
      setInvalidField(undefined)
    },
    submit,
    reconsiderPrice: () => setPriceGuard(null),
  }
}
