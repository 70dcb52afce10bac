import { changedNames, mergeChanges, type SharedFields } from './mergeChanges'

/** A form, and what one's own changes in it are measured against. */
export interface EditedForm<Form> {
  readonly before: Form
  readonly form: Form
}

export type FormPart = Readonly<Record<string, unknown>>

/** One's own changes alone, as a draft keeps them. */
export interface WrittenPart {
  readonly before: FormPart
  readonly mine: FormPart
}

/** The same changes over newer words of the record. Where both contradict each other, the difference stays. */
export function rebase<Form extends object>(
  fields: SharedFields<Form>,
  { before, form }: EditedForm<Form>,
  theirs: Form,
): EditedForm<Form> {
  const { merged, conflicts } = mergeChanges(fields, before, form, theirs)
  return { before: { ...theirs, ...pick(before, conflicts) }, form: merged }
}

/** Ends contradictions: their values for those that are `given`, one's own for the others. */
export function settle<Form extends object>(
  { before, form }: EditedForm<Form>,
  theirs: Form,
  contradicted: readonly (keyof Form)[],
  given: readonly (keyof Form)[],
): EditedForm<Form> {
  return { before: { ...before, ...pick(theirs, contradicted) }, form: { ...form, ...pick(theirs, given) } }
}

/** Null while nothing is written. With `isWhole` what was left alone belongs to it, too. */
export function writtenPart<Form extends object>(
  fields: SharedFields<Form>,
  { before, form }: EditedForm<Form>,
  unkept: readonly (keyof Form)[] = [],
  isWhole = false,
): WrittenPart | null {
  const written = isWhole ? (Object.keys(fields) as (keyof Form)[]) : changedNames(fields, before, form)
  const names = written.filter(name => !unkept.includes(name))
  return names.length === 0 ? null : { before: pick(before, names), mine: pick(form, names) }
}

/** The form with what was written earlier, as far as it still has such fields. */
export function withWritten<Form extends object>(
  opened: Form,
  written: WrittenPart | null,
): EditedForm<Form> {
  if (!written) return { before: opened, form: opened }
  const names = Object.keys(opened).filter(name =>
    [written.before, written.mine].every(
      part => Object.hasOwn(part, name) && typeof part[name] === typeof opened[name as keyof Form],
    ),
  ) as (keyof Form)[]
  return {
    before: { ...opened, ...pick(written.before as Form, names) },
    form: { ...opened, ...pick(written.mine as Form, names) },
  }
}

const pick = <Form extends object>(form: Form, names: readonly (keyof Form)[]): Partial<Form> =>
  Object.fromEntries(names.map(name => [name, form[name]])) as Partial<Form>
