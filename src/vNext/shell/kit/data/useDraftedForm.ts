import { type RefObject, useCallback, useEffect, useRef, useState } from 'react'
import { useSession } from '../../../core/contexts'
import { type ActionKeys, createActionKeys } from './actionKeys'
import { type DraftPlace, readDraft, writeDraft } from './drafts'
import { draftOf, type EditedForm, openForm } from './editedForm'
import type { SharedFields } from './mergeChanges'
import { useLatest } from './useLatest'

export type Patch<Form> = Partial<Form> | ((form: Form) => Partial<Form>)

interface DraftedFormOptions<Form extends object> {
  /** In idempotency keys and drafts. */
  readonly name: string
  /** Of the record that it changes, null for something new. Without it, no draft is kept. */
  readonly id: string | null | undefined
  readonly fields: SharedFields<Form>
  /** The form as it opens. */
  readonly open: () => Form
  /** Those of the page, where they are to outlive the form. */
  readonly keys?: ActionKeys | undefined
  readonly unkept?: readonly (keyof Form)[] | undefined
}

interface DraftedForm<Form> {
  readonly edited: EditedForm<Form>
  /** The same, also between two renders and where an answer comes after the page is gone. */
  readonly present: RefObject<EditedForm<Form>>
  readonly change: (patch: Patch<Form>) => void
  readonly replace: (edited: EditedForm<Form>) => void
  readonly keys: ActionKeys
  /** What was new has been made: opened again, the words are a change of that record. */
  readonly becomeEditOf: (id: string) => void
  /** Forgets what was written. */
  readonly giveUp: () => void
}

/**
 * A form that is there again after its page went away under it, by a reload or an expired sign-in: with all that was
 * written, and with the idempotency keys of what was sent.
 */
export function useDraftedForm<Form extends object>(options: DraftedFormOptions<Form>): DraftedForm<Form> {
  const latest = useLatest(options)
  const userId = useSession().user?.id
  const [{ opening, keys, start }] = useState(() => {
    const { name, id, fields, open, keys = createActionKeys(name, 'unchanged') } = options
    const opening: DraftPlace | null = userId && id !== undefined ? { userId, name, id } : null
    const draft = opening && readDraft(opening)
    if (draft?.sent) keys.resume(draft.sent.keys)
    return { opening, keys, start: openForm(fields, open(), draft) }
  })
  const [edited, setEdited] = useState(start)
  const present = useRef(start)
  const place = useRef(opening)
  const isGivenUp = useRef(false)

  const keep = useCallback(() => {
    if (!place.current) return
    const { fields, unkept = [] } = latest.current
    const draft = draftOf(fields, present.current, keys.held(), unkept, place.current.id === null)
    writeDraft(place.current, isGivenUp.current ? null : draft)
  }, [latest, keys])
  useEffect(() => {
    isGivenUp.current = false
    keep()
  }, [keep])

  const replace = useCallback(
    (next: EditedForm<Form>) => {
      present.current = next
      setEdited(next)
      keep()
    },
    [keep],
  )
  const change = useCallback(
    (patch: Patch<Form>) => {
      const { form } = present.current
      const changed = typeof patch === 'function' ? patch(form) : patch
      replace({ ...present.current, form: { ...form, ...changed } })
    },
    [replace],
  )
  const giveUp = useCallback(() => {
    isGivenUp.current = true
    keep()
  }, [keep])
  return {
    edited,
    present,
    change,
    replace,
    keys: {
      ...keys,
      keyFor: (target, input) => {
        const key = keys.keyFor(target, input)
        // Before anything is sent: the page may go away while it is.
        keep()
        return key
      },
    },
    becomeEditOf: id => {
      if (!place.current) return
      writeDraft(place.current, null)
      place.current = { ...place.current, id }
      keep()
    },
    giveUp,
  }
}
