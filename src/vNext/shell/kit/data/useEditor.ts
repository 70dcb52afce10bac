import { useCallback, useEffect, useRef, useState } from 'react'
import { useSession } from '../../../core/contexts'
import { API_ERROR_CODES, type ApiError, createApiError, toApiError, wasRefused } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { type ActionKeys, createActionKeys } from './actionKeys'
import { onlyReading } from './doubt'
import { type DraftPlace, readDraft, writeDraft } from './drafts'
import { rebase, settle, withWritten, writtenPart } from './editedForm'
import { changedNames, mergeChanges, type SharedFields } from './mergeChanges'
import { useAction } from './useAction'
import { useLatest } from './useLatest'

/** What is to be saved. */
export interface Edit<Stored, Form> {
  /** One's own changes, and those that others have made meanwhile. */
  readonly form: Form
  /** The record as it is now; null where something new is made. */
  readonly now: Stored | null
  /** That record says all this already, perhaps thanks to an attempt whose answer was lost. */
  readonly isSaved: boolean
  /** The idempotency key for what is sent; a save of several calls names the further ones. */
  readonly keyFor: (input: unknown, step?: string) => string
}

export interface EditorOptions<Stored, Form extends object, Result> {
  /** What is written, in idempotency keys and drafts. */
  readonly name: string
  /** The record as the page knows it; null for something new. Whoever edits another one mounts another editor. */
  readonly stored: Stored | null
  /** With it, the words outlive a page that goes away under them; see `useUnfinished`. */
  readonly idOf?: (stored: Stored) => string
  /** The form as it opens. */
  readonly formOf: (stored: Stored | null) => Form
  readonly fields: SharedFields<Form>
  /** Keys that outlive the editor: the same words, written anew after a lost answer, are still the same. */
  readonly keys?: ActionKeys
  /** Fields that a draft leaves out: secrets, and what is too large for the device. */
  readonly unkept?: readonly (keyof Form)[]
  /** The record as it is now, asked before each save; undefined where it is gone. */
  readonly read?: (stored: Stored) => Promise<Stored | undefined>
  /** For new things without a key: what an earlier attempt has made of these words although its answer never came. */
  readonly findMade?: (form: Form) => Promise<Stored | undefined>
  /** Throws an `ApiError` where both sides' changes make no sense together. */
  readonly send: (edit: Edit<Stored, Form>) => Promise<Result>
  readonly onSaved: (result: Result, form: Form) => void
  /** Answers true when it has dealt with the failure. */
  readonly onFail?: (error: ApiError, form: Form) => boolean | undefined
  /** Which failures show in `error` instead of a toast; without it, all. */
  readonly inline?: (error: ApiError) => boolean
}

/** A field that somebody else has changed as well, to another value. */
export interface Contradiction {
  readonly name: string
  /** A text key. */
  readonly label: string
  /** Both as people read them. */
  readonly mine: string
  readonly theirs: string
}

export interface EditorConflict {
  readonly contradictions: readonly Contradiction[]
  /** Saves with their values in the named fields and one's own in the others. */
  readonly settle: (theirs: ReadonlySet<string>) => void
  /** Back to the form; the next save asks again. */
  readonly cancel: () => void
}

export interface Editor<Form extends object> {
  readonly form: Form
  readonly change: (patch: Partial<Form> | ((form: Form) => Partial<Form>)) => void
  readonly isChanged: boolean
  readonly save: () => void
  readonly busy: boolean
  readonly error: ApiError | null
  readonly clearError: () => void
  /** To be shown by `ConflictDialog`. */
  readonly conflict: EditorConflict | null
  /** Forgets what was written; whoever closes the form calls it. */
  readonly giveUp: () => void
}

/** What a save ends with: saved, or a question. */
type Outcome<Stored, Form, Result> =
  | { readonly saved: Result; readonly form: Form }
  | { readonly now: Stored; readonly contradicted: readonly (keyof Form)[] }

/**
 * The way to write what the backend keeps, and what others may change too. Each save reads the record first and lays
 * one's own changes over it; it asks only where both have written something else.
 */
export function useEditor<Stored, Form extends object, Result>(
  options: EditorOptions<Stored, Form, Result>,
): Editor<Form> {
  const { name, stored, idOf, formOf, fields } = options
  const latest = useLatest(options)
  const userId = useSession().user?.id
  const [place] = useState<DraftPlace | null>(() =>
    userId && idOf ? { userId, name, id: stored && idOf(stored) } : null,
  )
  const [draft] = useState(() => place && readDraft(place))
  const [edited, setEdited] = useState(() => withWritten(formOf(stored), draft))
  const [keys] = useState(() => {
    const keys = options.keys ?? createActionKeys(name, 'unchanged')
    if (draft?.sent) keys.resume(draft.sent.keys)
    return keys
  })
  /** Words that were sent, and may have arrived. */
  const sent = useRef(
    draft?.sent ? withWritten(formOf(stored), { ...draft, mine: draft.sent.mine }).form : null,
  )
  /** What such words have made: from then on it is changed, and never made again. */
  const made = useRef<Stored | null>(null)
  const [question, setQuestion] = useState<Extract<Outcome<Stored, Form, Result>, { now: Stored }> | null>(
    null,
  )

  // Also between two renders: a save that has just been merged goes on with it.
  const present = useRef(edited)
  const hold = useCallback((next: typeof edited) => {
    present.current = next
    setEdited(next)
  }, [])

  const keep = useCallback(() => {
    if (!place) return
    const { stored, fields, unkept } = latest.current
    // What may be made already is sent again as it was, also where the form opens with other values by then.
    const isWhole = stored === null && sent.current !== null
    const partOf = (form: Form) => writtenPart(fields, { ...present.current, form }, unkept, isWhole)
    const written = partOf(present.current.form)
    const lost = sent.current && partOf(sent.current)
    writeDraft(
      place,
      written && { ...written, sent: lost ? { mine: lost.mine, keys: keys.held() } : undefined },
    )
  }, [place, latest, keys])
  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of the form is kept.
  useEffect(keep, [edited])

  // A newer reading of the record takes the place of what was left alone here.
  const known = useRef(stored)
  useEffect(() => {
    if (stored === known.current) return
    known.current = stored
    hold(rebase(latest.current.fields, present.current, latest.current.formOf(stored)))
  }, [stored, latest, hold])

  /** The record that the save goes to, with others' changes taken over; or where these contradict one's own. */
  const findTarget = async (): Promise<{ now: Stored | null; contradicted?: readonly (keyof Form)[] }> => {
    const { stored, read, findMade, formOf, fields } = latest.current
    if (stored === null) {
      if (sent.current && !made.current && findMade) {
        made.current = (await onlyReading(findMade(sent.current))) ?? null
      }
      return { now: made.current }
    }
    if (!read) return { now: stored }
    const now = await onlyReading(read(stored))
    if (now === undefined) throw gone()
    const theirs = formOf(now)
    if (sent.current) {
      // What an unanswered save has written is one's own change, and nobody else's.
      const others = changedNames(fields, sent.current, theirs)
      const mine = changedNames(fields, present.current.before, sent.current)
      const arrived = mine.filter(name => !others.includes(name))
      hold(settle(present.current, theirs, arrived, []))
    }
    const { before, form } = present.current
    const { conflicts } = mergeChanges(fields, before, form, theirs)
    if (conflicts.length > 0) return { now, contradicted: conflicts }
    hold(rebase(fields, present.current, theirs))
    return { now }
  }

  const save = useAction({
    send: async (): Promise<Outcome<Stored, Form, Result>> => {
      const { now, contradicted } = await findTarget()
      if (now !== null && contradicted) return { now, contradicted }
      const { formOf, fields, send } = latest.current
      const { form } = present.current
      // Over other words of the record the same input is another change.
      const replaced = now && formOf(now)
      const keyFor = (input: unknown, step = '') => {
        const key = keys.keyFor(step, { input, replaced })
        keep()
        return key
      }
      const lost = sent.current
      sent.current = form
      keep()
      try {
        const isSaved = replaced !== null && changedNames(fields, replaced, form).length === 0
        const saved = await send({ form, now, isSaved, keyFor })
        keys.forget()
        sent.current = null
        made.current = null
        hold({ before: form, form: present.current.form })
        // Also where the page has been left meanwhile.
        keep()
        return { saved, form }
      } catch (failure) {
        if (wasRefused(toApiError(failure))) sent.current = lost
        throw failure
      }
    },
    onDone: outcome => {
      if ('saved' in outcome) latest.current.onSaved(outcome.saved, outcome.form)
      else setQuestion(outcome)
    },
    onFail: error => latest.current.onFail?.(error, present.current.form),
    inline: error => latest.current.inline?.(error) ?? true,
    isRepeatable: true,
  })

  const { run, clearError } = save
  const change = useCallback<Editor<Form>['change']>(
    patch => {
      const { before, form } = present.current
      hold({ before, form: { ...form, ...(typeof patch === 'function' ? patch(form) : patch) } })
      clearError()
    },
    [hold, clearError],
  )

  return {
    form: edited.form,
    change,
    isChanged: changedNames(fields, edited.before, edited.form).length > 0,
    save: run,
    busy: save.busy,
    error: save.error,
    clearError,
    conflict: question && {
      contradictions: question.contradicted.map(name => {
        const { label, show = String } = fields[name]
        return {
          name: String(name),
          label,
          mine: show(edited.form[name]),
          theirs: show(formOf(question.now)[name]),
        }
      }),
      settle: chosen => {
        const given = question.contradicted.filter(name => chosen.has(String(name)))
        hold(settle(present.current, formOf(question.now), question.contradicted, given))
        setQuestion(null)
        run()
      },
      cancel: () => setQuestion(null),
    },
    giveUp: () => {
      sent.current = null
      made.current = null
      if (place) writeDraft(place, null)
    },
  }
}

const gone = (): ApiError =>
  createApiError({
    code: API_ERROR_CODES.NOT_FOUND,
    message: translate('这条记录已经不在了，可能刚被删除；请关闭后刷新列表'),
  })
