import { useCallback, useEffect, useRef, useState } from 'react'
import { API_ERROR_CODES, type ApiError, createApiError, toApiError, wasRefused } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import type { ActionKeys } from './actionKeys'
import { onlyReading } from './doubt'
import { rebase, settle, unsavedNames } from './editedForm'
import { changedNames, type SharedFields } from './mergeChanges'
import { useAction } from './useAction'
import { type Patch, useDraftedForm } from './useDraftedForm'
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
  readonly change: (patch: Patch<Form>) => void
  /** Something is not saved, or may not be. */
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

/** Both sides have written something else: somebody must choose before anything is sent. */
interface Question<Stored, Form> {
  readonly now: Stored
  readonly contradicted: readonly (keyof Form)[]
}

type Outcome<Stored, Form, Result> =
  { readonly saved: Result; readonly form: Form } | { readonly question: Question<Stored, Form> }

/**
 * The way to write what the backend keeps, and what others may change too. Each save reads the record first, lays
 * one's own changes over it, asks where both sides have written something else, and sends the rest.
 */
export function useEditor<Stored, Form extends object, Result>(
  options: EditorOptions<Stored, Form, Result>,
): Editor<Form> {
  const { name, stored, idOf, formOf, fields, keys, unkept } = options
  const latest = useLatest(options)
  const id = idOf && (stored === null ? null : idOf(stored))
  const drafted = useDraftedForm({ name, id, fields, open: () => formOf(stored), keys, unkept })
  const { edited, present, replace, change: write } = drafted
  const [question, setQuestion] = useState<Question<Stored, Form> | null>(null)

  // A newer reading of the record takes the place of what was left alone here.
  const known = useRef(stored)
  useEffect(() => {
    if (stored === known.current) return
    known.current = stored
    const { fields, formOf } = latest.current
    replace(rebase(fields, present.current, formOf(stored)).edited)
  }, [stored, latest, present, replace])

  /** What an attempt without an answer has made: from then on it is changed, and never made again. */
  const made = useRef<Stored | null>(null)

  /** The record as it is now; null for what is still to be made. */
  const readRecord = async (): Promise<Stored | null> => {
    const { stored, read, idOf, findMade } = latest.current
    const { sent } = present.current
    if (stored === null && made.current === null && sent && findMade) {
      made.current = (await onlyReading(findMade(sent))) ?? null
      if (made.current !== null && idOf) drafted.becomeEditOf(idOf(made.current))
    }
    const known = stored ?? made.current
    if (known === null || !read) return known
    const now = await onlyReading(read(known))
    if (now === undefined) throw gone()
    return now
  }

  const isOpen = useRef(false)
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])

  const save = useAction({
    send: async (): Promise<Outcome<Stored, Form, Result>> => {
      const now = await readRecord()
      const { fields, formOf, send } = latest.current
      const theirs = now && formOf(now)
      if (now !== null && theirs) {
        const { edited, contradicted } = rebase(fields, present.current, theirs)
        replace(edited)
        if (contradicted.length > 0) {
          if (!isOpen.current) throw unsaved()
          return { question: { now, contradicted } }
        }
      }
      const { form, sent: sentBefore } = present.current
      replace({ ...present.current, sent: form })
      try {
        const saved = await send({
          form,
          now,
          isSaved: theirs !== null && changedNames(fields, theirs, form).length === 0,
          // Over other words of the record the same input is another change.
          keyFor: (input, step = '') => drafted.keys.keyFor(step, { input, replaced: theirs }),
        })
        made.current = null
        drafted.keys.forget()
        const { form: typed, sent } = present.current
        replace({ before: sent ?? form, form: typed, sent: null })
        return { saved, form }
      } catch (failure) {
        if (wasRefused(toApiError(failure))) replace({ ...present.current, sent: sentBefore })
        throw failure
      }
    },
    onDone: outcome => {
      if ('saved' in outcome) latest.current.onSaved(outcome.saved, outcome.form)
      else setQuestion(outcome.question)
    },
    onFail: error => latest.current.onFail?.(error, present.current.form),
    inline: error => latest.current.inline?.(error) ?? true,
    isRepeatable: true,
  })

  const { run, clearError } = save
  const change = useCallback(
    (patch: Patch<Form>) => {
      write(patch)
      clearError()
    },
    [write, clearError],
  )
  return {
    form: edited.form,
    change,
    isChanged: unsavedNames(fields, edited).length > 0,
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
      settle: theirs => {
        const given = question.contradicted.filter(name => theirs.has(String(name)))
        replace(settle(present.current, formOf(question.now), question.contradicted, given))
        setQuestion(null)
        run()
      },
      cancel: () => setQuestion(null),
    },
    giveUp: drafted.giveUp,
  }
}

/** Nobody is there any more to be asked; the words lie in the draft. */
const unsaved = (): ApiError =>
  createApiError({
    code: API_ERROR_CODES.CONFLICT,
    message: translate('刚才的修改没有保存：那里已被别处改过。回到原来的页面可以继续'),
  })

const gone = (): ApiError =>
  createApiError({
    code: API_ERROR_CODES.NOT_FOUND,
    message: translate('这条记录已经不在了，可能刚被删除；请关闭后刷新列表'),
  })
