import { useMemo, useRef, useState } from 'react'
import type { AdminModel, ModelInput } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { type ApiError, createApiError, toApiError, wasRefused } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { createActionKeys } from '../../../shell/kit/data/actionKeys'
import { useAction } from '../../../shell/kit/data/useAction'
import { createAskedPrices } from '../rules/askedPrices'
import { changedMeanwhile, withoutStaleFields } from './changedMeanwhile'
import { saveTarget } from './saveTarget'
import { type CheckedModel, ID_ON_SHELF, ID_TAKEN } from './validateModelForm'

interface ModelSaveOptions {
  /** As the editor opened it; null for a new one. */
  readonly model: AdminModel | null
  readonly reloadList: () => void
  readonly onSaved: () => void
  /** The prices are stored; a new name may still fail. */
  readonly onPriceAccepted: () => void
  readonly onFail: (error: ApiError, model: CheckedModel) => void
}

const refusal = (message: string) => createApiError({ code: 'CONFLICT', message })

/** Stores a model and, in a second call, its new name. Whatever fails can be sent again without harm. */
export function useModelSave({ model, reloadList, onSaved, onPriceAccepted, onFail }: ModelSaveOptions) {
  const api = useApi()
  const saveKeys = useMemo(() => createActionKeys('model-save', 'unchanged'), [])
  const renameKeys = useMemo(() => createActionKeys('model-rename', 'unchanged'), [])
  /** What the administrator knows of the stored model. */
  const lastSeen = useRef(model)
  const [asked] = useState(createAskedPrices)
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
    const fresh = model && current ? asked.allowed(body, withoutStaleFields(model, current, body)) : body
    const changed = current && lastSeen.current ? changedMeanwhile(lastSeen.current, current, fresh) : []
    if (current && changed.length > 0) {
      lastSeen.current = current
      // Under the old key the backend might answer what it did before that change, and do nothing.
      saveKeys.forget()
      reloadList()
      const fields = changed.map(field => translate(field)).join(translate('、'))
      throw refusal(
        translate('这条模型在你打开后被改过：{fields}。再按一次「保存」就以这张表为准', { fields }),
      )
    }
    return { ...target, body: fresh }
  }

  const store = async (id: string, body: ModelInput) => {
    try {
      lastSeen.current = await api.admin.saveModel(id, body, saveKeys.keyFor('', { id, ...body }))
    } catch (failure) {
      asked.refuse(body)
      if (!model && !wasRefused(toApiError(failure))) unansweredId.current = id
      throw failure
    }
  }

  return useAction({
    send: async (checked: CheckedModel) => {
      const { id, renameTo, body } = await findTarget(checked)
      await store(id, body)
      onPriceAccepted()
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
    onDone: onSaved,
    onFail: (error, checked) => {
      onFail(error, checked)
      return true
    },
  })
}
