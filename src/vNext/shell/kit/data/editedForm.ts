import type { HeldKeys } from './actionKeys'
import type { Draft, FormPart } from './drafts'
import { changedNames, mergeChanges, type SharedFields } from './mergeChanges'

/** A form while somebody writes in it. */
export interface EditedForm<Form> {
  /** The record as it was read last: what one's own changes are measured against. */
  readonly before: Form
  readonly form: Form
  /** Words that were sent and not answered: the record may say them by now, or soon. */
  readonly sent: Form | null
}

export interface Rebased<Form> {
  readonly edited: EditedForm<Form>
  /** Where both sides have written something else. One's own words stay until somebody chooses. */
  readonly contradicted: readonly (keyof Form)[]
}

/** One's own changes over the record as it is now. */
export function rebase<Form extends object>(
  fields: SharedFields<Form>,
  edited: EditedForm<Form>,
  now: Form,
): Rebased<Form> {
  const base = baseOf(fields, edited, now)
  const { merged, conflicts } = mergeChanges(fields, base, edited.form, now)
  const before = { ...now, ...pick(base, conflicts) }
  const sent = edited.sent && mergeChanges(fields, edited.before, edited.sent, before).merged
  return { edited: { before, form: merged, sent }, contradicted: conflicts }
}

/** What was sent and has arrived, though without an answer, is one's own, and no change of somebody else. */
function baseOf<Form extends object>(
  fields: SharedFields<Form>,
  { before, sent }: EditedForm<Form>,
  now: Form,
): Form {
  if (!sent) return before
  const { merged } = mergeChanges(fields, before, sent, now)
  const missing = changedNames(fields, merged, now)
  return { ...sent, ...pick(before, missing) }
}

/** Ends contradictions: their values for the fields that are `given`, one's own for the others. */
export const settle = <Form extends object>(
  { before, form, sent }: EditedForm<Form>,
  now: Form,
  contradicted: readonly (keyof Form)[],
  given: readonly (keyof Form)[],
): EditedForm<Form> => ({
  before: { ...before, ...pick(now, contradicted) },
  form: { ...form, ...pick(now, given) },
  sent,
})

/** The fields in which the record may not say what the form says. */
export const unsavedNames = <Form extends object>(
  fields: SharedFields<Form>,
  { before, form, sent }: EditedForm<Form>,
): readonly (keyof Form)[] => [
  ...new Set([...changedNames(fields, before, form), ...changedNames(fields, before, sent ?? before)]),
]

/** What is kept of a form: no more than was written. Null where nothing was. */
export function draftOf<Form extends object>(
  fields: SharedFields<Form>,
  edited: EditedForm<Form>,
  keys: HeldKeys,
  unkept: readonly (keyof Form)[],
  isNew: boolean,
): Draft | null {
  const { before, form, sent } = edited
  // What may be made already is sent again as it was, also where the form opens with other values by then.
  const written = isNew && sent ? (Object.keys(fields) as (keyof Form)[]) : unsavedNames(fields, edited)
  const names = written.filter(name => !unkept.includes(name))
  if (names.length === 0) return null
  return {
    before: isNew ? {} : pick(before, names),
    mine: pick(form, names),
    sent: { mine: sent ? pick(sent, names) : undefined, keys },
  }
}

/** The form as it opens, with what was written earlier. */
export function openForm<Form extends object>(
  fields: SharedFields<Form>,
  opened: Form,
  draft: Draft | null,
): EditedForm<Form> {
  if (!draft) return { before: opened, form: opened, sent: null }
  const { before, mine, sent } = draft
  const edited = {
    before: withPart(opened, before),
    form: withPart(opened, mine),
    sent: sent?.mine ? withPart(opened, sent.mine) : null,
  }
  return rebase(fields, edited, opened).edited
}

/** As far as the form still has such fields. */
function withPart<Form extends object>(form: Form, part: FormPart): Form {
  const names = Object.keys(form).filter(
    name => Object.hasOwn(part, name) && typeof part[name] === typeof form[name as keyof Form],
  )
  return { ...form, ...pick(part as Form, names as (keyof Form)[]) }
}

const pick = <Form extends object>(form: Form, names: readonly (keyof Form)[]): Partial<Form> =>
  Object.fromEntries(names.map(name => [name, form[name]])) as Partial<Form>
