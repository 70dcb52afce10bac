/** How one field of a record that several people edit is called, compared, merged and shown. */
export interface SharedField<Value> {
  /** What the form calls it; a text key. */
  readonly label: string
  /**
   * What counts of a value: two spellings of one amount are the same. Without it, the value itself, and of a text
   * all but the spaces around it.
   */
  readonly meaning?: (value: Value) => unknown
  /** Both sides' changes in one value; undefined where somebody has to choose. Without it, always. */
  readonly merge?: (before: Value, mine: Value, theirs: Value) => Value | undefined
  /** As people read it. Without it, its text. */
  readonly show?: (value: Value) => string
}

export type SharedFields<Form> = { readonly [Name in keyof Form]: SharedField<Form[Name]> }

/** Of a form that nobody else can change, and nobody is asked about. */
export const plainFields = <Form extends object>(form: Form): SharedFields<Form> =>
  Object.fromEntries(Object.keys(form).map(name => [name, { label: '' }])) as SharedFields<Form>

export interface Merge<Form> {
  /** Both sides' changes; where they contradict each other, mine. */
  readonly merged: Form
  readonly conflicts: readonly (keyof Form)[]
}

/**
 * Lays one's own changes over a record as it is now. What only one side has changed stays changed; where both have
 * written something else somebody must choose.
 */
export function mergeChanges<Form extends object>(
  fields: SharedFields<Form>,
  before: Form,
  mine: Form,
  theirs: Form,
): Merge<Form> {
  const merged = { ...theirs }
  const conflicts: (keyof Form)[] = []
  for (const name of namesOf(fields)) {
    if (isSame(fields, name, mine, before)) {
      // Nobody takes a space from whoever is about to write the next word.
      const isTyped = asText(mine[name]) !== asText(before[name])
      if (isTyped && isSame(fields, name, theirs, before)) merged[name] = mine[name]
      continue
    }
    merged[name] = mine[name]
    if (isSame(fields, name, theirs, before) || isSame(fields, name, theirs, mine)) continue
    const both = fields[name].merge?.(before[name], mine[name], theirs[name])
    if (both === undefined) conflicts.push(name)
    else merged[name] = both
  }
  return { merged, conflicts }
}

/** The fields that differ in what they mean. */
export const changedNames = <Form extends object>(
  fields: SharedFields<Form>,
  before: Form,
  after: Form,
): readonly (keyof Form)[] => namesOf(fields).filter(name => !isSame(fields, name, before, after))

/** Lists in which only what is listed counts: what either side has added or removed. */
export const mergeLists =
  <Item>(keyOf: (item: Item) => string = String) =>
  (before: readonly Item[], mine: readonly Item[], theirs: readonly Item[]): readonly Item[] => {
    const [known, kept, present] = [before, mine, theirs].map(items => new Set(items.map(keyOf)))
    return [
      ...mine.filter(item => present?.has(keyOf(item)) || !known?.has(keyOf(item))),
      ...theirs.filter(item => !known?.has(keyOf(item)) && !kept?.has(keyOf(item))),
    ]
  }

/**
 * For operations that take a part of a record: the fields in which the second input differs from the first. Where
 * none does it is the whole input, since backends refuse an empty change.
 */
export function changedFields<Input extends object>(before: Input, after: Input): Partial<Input> {
  const changed: Partial<Input> = {}
  for (const name in after) {
    if (asText(after[name]) !== asText(before[name])) changed[name] = after[name]
  }
  return Object.keys(changed).length > 0 ? changed : after
}

const namesOf = <Form extends object>(fields: SharedFields<Form>) => Object.keys(fields) as (keyof Form)[]

function isSame<Form extends object>(
  fields: SharedFields<Form>,
  name: keyof Form,
  one: Form,
  other: Form,
): boolean {
  const { meaning = plainMeaning } = fields[name]
  return asText(meaning(one[name])) === asText(meaning(other[name]))
}

const plainMeaning = (value: unknown): unknown => (typeof value === 'string' ? value.trim() : value)

const asText = (value: unknown): string | undefined => JSON.stringify(value)
