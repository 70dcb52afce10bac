import { useCallback, useState } from 'react'
import type { AdminModelGroup } from '../../../core/api/types'
import { useApi, useSession } from '../../../core/contexts'
import { createApiError } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { onlyReading } from '../../../shell/kit/data/doubt'
import { hasDraft } from '../../../shell/kit/data/drafts'
import { changedFields, changedNames } from '../../../shell/kit/data/mergeChanges'
import { useEditor } from '../../../shell/kit/data/useEditor'
import { useToast } from '../../../shell/kit/ui'
import { isPriceGuardCode } from '../../shared/priceGuard'
import { createPriceConsent } from '../rules/priceConsent'
import { GROUP_FIELDS, groupFault, groupFormOf, groupInputOf, membersOn } from './groupForm'

/** In idempotency keys and drafts. */
export const GROUP_EDITOR = 'model-group-save'

interface GroupEditorOptions {
  /** The group to edit; null for a new one. */
  readonly group: AdminModelGroup | null
  /** Those of the list as it is loaded. */
  readonly existingIds: readonly string[]
  readonly onSaved: (group: AdminModelGroup) => void
  /** Something has become of the group that the list may not show. */
  readonly onFailed: () => void
}

export type GroupEditorState = ReturnType<typeof useGroupEditor>

export function useGroupEditor({ group, existingIds, onSaved, onFailed }: GroupEditorOptions) {
  const { admin } = useApi()
  const toast = useToast()
  const userId = useSession().user?.id
  // A list that is loaded later, or after the page went away, may hold the very group that is being made here.
  const [takenIds] = useState(() => (hasDraft(userId, GROUP_EDITOR) ? [] : existingIds))
  const [fault, setFault] = useState<string | null>(null)
  /** The backend's words on prices that are too low, until somebody says that they are meant. */
  const [priceRefusal, setPriceRefusal] = useState<string | null>(null)
  const [consent] = useState(createPriceConsent)

  const editor = useEditor({
    name: GROUP_EDITOR,
    stored: group,
    idOf: ({ id }: AdminModelGroup) => id,
    formOf: groupFormOf,
    fields: GROUP_FIELDS,
    read: async ({ id }) => (await admin.modelGroups(true)).find(known => known.id === id),
    findMade: async ({ id, name }) =>
      (await admin.modelGroups()).find(made => made.id === id.trim() && made.name === name.trim()),
    send: async ({ form: written, now, keyFor }) => {
      const shelf = await onlyReading(admin.models())
      const form = { ...written, members: membersOn(shelf, written.members) }
      const gone = written.members.filter(id => !form.members.includes(id))
      const known = now ? [] : await onlyReading(admin.modelGroups())
      const fault = groupFault(form, { group: now, existingIds: known.map(({ id }) => id) })
      // With a status, because nothing has been written.
      if (fault) throw createApiError({ code: 'CONFLICT', message: translate(fault), status: 409 })
      if (now && changedNames(GROUP_FIELDS, groupFormOf(now), form).length === 0) return { saved: now, gone }
      const input = groupInputOf(form, now)
      const changes = now ? changedFields(groupInputOf(groupFormOf(now), now), input) : input
      const saved = await consent.send([input.multiplierMicros, input.models], isMeant => {
        const sent = { ...changes, ...(isMeant && { allowBelowCost: true }) }
        return admin.saveModelGroup(form.id.trim(), sent, keyFor(sent))
      })
      return { saved, gone }
    },
    onSaved: ({ saved, gone }) => {
      // Deleted or renamed since it was ticked.
      const ids = gone.join(translate('、'))
      toast(ids ? translate('分组已保存，但不含已不在货架上的 {ids}', { ids }) : translate('分组已保存'))
      onSaved(saved)
    },
    onFail: ({ status, code, message }) => {
      const isPriceRefused = status === 409 && isPriceGuardCode(code)
      setPriceRefusal(isPriceRefused ? message : null)
      if (!isPriceRefused) onFailed()
      return isPriceRefused
    },
  })

  const { change } = editor
  /** What was said of the last input no longer holds for another one. */
  const edit = useCallback<typeof change>(
    patch => {
      change(patch)
      setFault(null)
      setPriceRefusal(null)
    },
    [change],
  )
  const toggleMember = useCallback(
    (id: string, isMember: boolean) =>
      edit(({ members }) => {
        const others = members.filter(member => member !== id)
        return { members: isMember ? [...others, id] : others }
      }),
    [edit],
  )
  const setMembers = useCallback((members: readonly string[]) => edit({ members }), [edit])

  return {
    ...editor,
    fault: fault ?? editor.error?.message,
    priceRefusal,
    edit,
    toggleMember,
    setMembers,
    reconsiderPrice: () => setPriceRefusal(null),
    /** `confirmed`: the prices that were refused are meant. */
    submit: (confirmed: boolean) => {
      if (editor.busy) return
      const fault = groupFault(editor.form, { group, existingIds: takenIds })
      setFault(fault && translate(fault))
      if (fault) return
      if (confirmed) consent.give()
      editor.save()
    },
  }
}
