import { useCallback, useEffect, useRef, useState } from 'react'
import { useSession } from '../../core/contexts'
import { toApiError, wasRefused } from '../../core/errors'
import { unfinishedStorage } from '../../core/storage/safe'
import { type Action, useAction } from '../../shell/kit/data/useAction'
import { draftKey, withDraft } from './drafts'

interface OwnFormOptions<Form extends object, Saved> {
  readonly open: boolean
  /** What is written, and the id of what is changed; see `draftKey`. */
  readonly kind: string
  readonly id?: string | undefined
  /** As it is saved, or empty. */
  readonly start: Form
  /** Fields whose change alone is nothing to lose. */
  readonly slight?: readonly (keyof Form)[]
  /** For new things: the id of the one that was made of this form, if it was. */
  readonly findMade?: ((form: Form) => Promise<string | undefined>) | undefined
  /** For changes: the form as it would open now. Another tab or device may have saved since. */
  readonly findNow?: (() => Promise<Form | undefined>) | undefined
  readonly send: (form: Form, attempt: Attempt) => Promise<Saved>
  readonly onSaved: (saved: Saved) => void
}

export interface Attempt {
  /** What an earlier attempt has made after all, although its answer never came: to be changed, not made again. */
  readonly madeId: string | undefined
  /** Tells ahead that the words are safe, where more is sent after them. */
  readonly isKept: () => void
}

/** For messages that one must have time to read. */
export const LONG_TOAST_MS = 6000

export interface OwnForm<Form extends object> {
  readonly values: Form
  readonly change: (patch: Partial<Form> | ((values: Form) => Partial<Form>)) => void
  readonly isDirty: boolean
  /** Its error is a refused text; all other failures are told in a toast. */
  readonly save: Action<Form>
}

/** A form for what users write themselves. Nothing but closing it or saving takes their words away. */
export function useOwnForm<Form extends object, Saved>({
  open,
  kind,
  id,
  start,
  slight = [],
  findMade,
  findNow,
  send,
  onSaved,
}: OwnFormOptions<Form, Saved>): OwnForm<Form> {
  const { user } = useSession()
  const [draft] = useState(() => draftKey(user?.id ?? '', kind, id))
  const [saved] = useState(start)
  const [values, setValues] = useState(() => withDraft(draft, start))
  const change = useCallback<OwnForm<Form>['change']>(
    patch => setValues(values => ({ ...values, ...(typeof patch === 'function' ? patch(values) : patch) })),
    [],
  )

  const isDirty = hasChanged(saved, values, slight)

  // These calls take no idempotency key. What was sent without an answer may have arrived, also from a page
  // that has gone away since: then its draft is here.
  const unanswered = useRef(isDirty ? values : null)

  useEffect(() => {
    if (open && isDirty) unfinishedStorage.setJson(draft, values)
    else unfinishedStorage.remove(draft)
  }, [draft, open, isDirty, values])

  const save = useAction({
    send: async (form: Form) => {
      // Also where the page has been left meanwhile: the same must not be sent a second time.
      const forget = () => unfinishedStorage.remove(draft)
      const lost = id === undefined && unanswered.current
      const madeId = lost ? await findMade?.(lost) : undefined
      if (!madeId) unanswered.current = form
      const isKept = () => {
        unanswered.current = null
        forget()
      }
      const now = id === undefined ? undefined : await findNow?.().catch(() => undefined)
      try {
        const answer = await send(now ? withChanges(now, saved, form) : form, { madeId, isKept })
        isKept()
        return answer
      } catch (error) {
        if (!madeId && wasRefused(toApiError(error))) unanswered.current = null
        throw error
      }
    },
    onDone: onSaved,
    inline: ({ code }) => code === 'PROMPT_BLOCKED',
  })
  return { values, change, isDirty, save }
}

/** All fields are sent: those left alone here must not undo what was written elsewhere. */
function withChanges<Form extends object>(now: Form, before: Form, after: Form): Form {
  const merged = { ...now }
  for (const field in after) {
    if (before[field] !== after[field]) merged[field] = after[field]
  }
  return merged
}

function hasChanged<Form extends object>(
  before: Form,
  after: Form,
  slight: readonly (keyof Form)[],
): boolean {
  for (const field in before) {
    if (!slight.includes(field) && before[field] !== after[field]) return true
  }
  return false
}
