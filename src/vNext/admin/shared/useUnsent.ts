import { useCallback, useEffect, useRef, useState } from 'react'
import { useSession } from '../../core/contexts'
import { createActionKeys } from '../../shell/kit/data/actionKeys'
import { readDraft, writeDraft } from '../../shell/kit/data/drafts'
import { type FormPart, withWritten } from '../../shell/kit/data/editedForm'

type Patch<Form> = Partial<Form> | ((form: Form) => Partial<Form>)

export interface Delivery<Form, Answer> {
  /** All that is sent: the idempotency key stays the same until this has arrived, or is another. */
  readonly input: unknown
  readonly send: (key: string) => Promise<Answer>
  /** What the form takes over once it has arrived. */
  readonly arrived: Patch<Form>
  /** Where one form holds things for several: each has a key of its own. */
  readonly target?: string
}

export interface Unsent<Form> {
  readonly form: Form
  readonly change: (patch: Patch<Form>) => void
  readonly deliver: <Answer>(delivery: Delivery<Form, Answer>) => Promise<Answer>
}

/**
 * A form that stays on its page for one thing after another, unlike an editor, which closes with its record. What is
 * written in it outlives an expired sign-in and a reload, and so do its idempotency keys: nothing is sent twice. Who
 * leaves the page, or closes the form, gives it up.
 */
export function useUnsent<Form extends object>(
  name: string,
  blank: Form,
  id: string | null = null,
): Unsent<Form> {
  const { user, store } = useSession()
  const userId = user?.id ?? ''
  const [{ place, start, keys, found }] = useState(() => {
    const place = { userId, name, id }
    const draft = readDraft(place)
    const keys = createActionKeys(name, 'unchanged')
    if (draft?.sent) keys.resume(draft.sent.keys)
    return { place, start: blank, keys, found: withWritten(blank, draft).form }
  })
  const [form, setForm] = useState(found)
  // Also between two renders, and where an answer comes after the page is gone.
  const present = useRef(found)
  const isGivenUp = useRef(false)

  const keep = useCallback(() => {
    if (isGivenUp.current) return
    const mine = writtenIn(present.current, start)
    writeDraft(place, mine && { before: mine, mine, sent: { mine, keys: keys.held() } })
  }, [place, start, keys])

  useEffect(() => {
    isGivenUp.current = false
    keep()
    return () => {
      // The sign-in has ended: its user is about to come back.
      if (store.getUser()?.id !== place.userId) return
      isGivenUp.current = true
      writeDraft(place, null)
    }
  }, [keep, place, store])

  const change = useCallback<Unsent<Form>['change']>(
    patch => {
      const { current: form } = present
      present.current = { ...form, ...(typeof patch === 'function' ? patch(form) : patch) }
      setForm(present.current)
      keep()
    },
    [keep],
  )
  const deliver: Unsent<Form>['deliver'] = async ({ input, send, arrived, target = '' }) => {
    const key = keys.keyFor(target, input)
    keep()
    const answer = await send(key)
    keys.succeeded(target)
    change(arrived)
    return answer
  }
  return { form, change, deliver }
}

/** The fields that are no longer as they were; null where all of them are. */
function writtenIn<Form extends object>(form: Form, start: Form): FormPart | null {
  const written = Object.entries(form).filter(
    ([name, value]) => JSON.stringify(value) !== JSON.stringify(start[name as keyof Form]),
  )
  return written.length > 0 ? Object.fromEntries(written) : null
}
