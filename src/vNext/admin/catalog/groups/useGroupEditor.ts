import { useCallback, useMemo, useRef, useState } from 'react'
import type { AdminModelGroup } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { createApiError, toApiError, wasRefused } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { createActionKeys } from '../../../shell/kit/data/actionKeys'
import { useAction } from '../../../shell/kit/data/useAction'
import { useToast } from '../../../shell/kit/ui'
import { createAskedPrices } from '../rules/askedPrices'
import { isPriceGuardCode } from '../rules/priceFloor'
import { changedMeanwhile, withoutStaleFields } from './changedGroup'
import { type CheckedGroup, checkGroupForm, type GroupForm, groupFormOf, ID_TAKEN } from './groupForm'

interface GroupEditorOptions {
  /** The group to edit; null for a new one. */
  readonly group: AdminModelGroup | null
  /** Those of the list as it is loaded. */
  readonly existingIds: readonly string[]
  readonly onSaved: (group: AdminModelGroup) => void
  /** The group may be stored all the same, or somebody else has changed it: the list tells. */
  readonly onFailed: () => void
}

export type GroupEditorState = ReturnType<typeof useGroupEditor>

const refusal = (message: string) => createApiError({ code: 'CONFLICT', message })

export function useGroupEditor({ group, existingIds, onSaved, onFailed }: GroupEditorOptions) {
  const api = useApi()
  const toast = useToast()
  const [initial] = useState(() => groupFormOf(group))
  const [form, setForm] = useState(initial)
  // The list may load again meanwhile, and then hold the very group that is being made here.
  const [takenIds] = useState(existingIds)
  const [fault, setFault] = useState<string | null>(null)
  /** The backend's words on prices that are too low, until somebody says that they are meant. */
  const [priceRefusal, setPriceRefusal] = useState<string | null>(null)
  const keys = useMemo(() => createActionKeys('model-group-save', 'unchanged'), [])
  /** What the administrator knows of the stored group. */
  const lastSeen = useRef(group)
  const [asked] = useState(createAskedPrices)
  const unansweredId = useRef<string | null>(null)

  /** Looks at the groups as they are now: a save puts a whole group in the place of the stored one. */
  const checkStored = async (checked: CheckedGroup): Promise<CheckedGroup> => {
    const { id } = checked
    const current = (await api.admin.modelGroups()).find(stored => stored.id === id)
    if (!current) return checked
    const body = group
      ? asked.allowed(checked.body, withoutStaleFields(group, current, checked.body))
      : checked.body
    // A new group whose answer was lost may be there already: it is the one being saved.
    if (!group && id !== unansweredId.current) throw refusal(translate(ID_TAKEN))
    const changed = lastSeen.current ? changedMeanwhile(lastSeen.current, current, body) : []
    if (changed.length === 0) return { id, body }
    lastSeen.current = current
    // Under the old key the backend might answer what it did before that change, and do nothing.
    keys.forget()
    const fields = changed.map(field => translate(field)).join(translate('、'))
    throw refusal(translate('这个分组在你打开后被改过：{fields}。再按一次「保存」就以这张表为准', { fields }))
  }

  const store = async (checked: CheckedGroup) => {
    const { id, body } = checked
    try {
      return await api.admin.saveModelGroup(id, body, keys.keyFor('', checked))
    } catch (failure) {
      asked.refuse(body)
      if (!wasRefused(toApiError(failure))) unansweredId.current = id
      throw failure
    }
  }

  const save = useAction({
    send: async (checked: CheckedGroup) => store(await checkStored(checked)),
    onDone: saved => {
      toast(translate('分组已保存'))
      onSaved(saved)
    },
    onFail: ({ status, code, message }) => {
      const isPriceRefused = status === 409 && isPriceGuardCode(code)
      setPriceRefusal(isPriceRefused ? message : null)
      if (!isPriceRefused) {
        setFault(message)
        onFailed()
      }
      return true
    },
  })

  const submit = (confirmed: boolean) => {
    if (save.busy) return
    const checked = checkGroupForm(form, { group, existingIds: takenIds, confirmed })
    if ('fault' in checked) return setFault(translate(checked.fault))
    setFault(null)
    save.run(checked)
  }

  /** What the backend said of the last input no longer holds for another one. */
  const change = useCallback((next: (form: GroupForm) => GroupForm) => {
    setForm(next)
    setPriceRefusal(null)
  }, [])
  const edit = useCallback(
    (fields: Partial<GroupForm>) => {
      change(now => ({ ...now, ...fields }))
      setFault(null)
    },
    [change],
  )
  const toggleMember = useCallback(
    (id: string, isMember: boolean) => {
      change(now => {
        const others = now.members.filter(member => member !== id)
        return { ...now, members: isMember ? [...others, id] : others }
      })
      setFault(null)
    },
    [change],
  )
  const setMembers = useCallback(
    (members: readonly string[]) => change(now => ({ ...now, members })),
    [change],
  )

  return {
    form,
    fault,
    priceRefusal,
    isSaving: save.busy,
    isChanged: JSON.stringify(form) !== JSON.stringify(initial),
    edit,
    toggleMember,
    setMembers,
    reconsiderPrice: () => setPriceRefusal(null),
    submit,
  }
}
