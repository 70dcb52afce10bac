/** Builds one record: what the test varies wins; the index makes neighbours differ and is 0 for the plain one. */
export type RecordBuilder<T> = (vary?: Partial<T>, index?: number) => T

/** A list of any length from the builder of one record. What is varied holds for all of them. */
export const many =
  <T>(build: RecordBuilder<T>) =>
  (count: number, vary?: Partial<T>): T[] =>
    Array.from({ length: count }, (_, index) => build(vary, index))

/** Goes round through the values, so that every kind comes early in a list. */
export const pick = <T>(values: readonly [T, ...T[]], index: number): T =>
  values[index % values.length] ?? values[0]

/** Every length and script that users write; the first is an ordinary one. */
export const TEXTS = [
  '江边的清晨',
  '一条很长很长的说明，长到任何一张卡片、一行表格和一个标题都放不下，于是必须换行或者省略，而且省略之后仍然要能看全',
  '川',
  'Averylongwordwithoutasingleblankwhichnolinecanbreakunlessthestylesheetallowsitto_2027-09-15T10:00:00.000Z',
  '👩‍👩‍👧‍👦🎉 团圆 🌊',
  'Tom & Jerry <b>"not bold"</b>',
  '第一行\n第二行',
] as const

export const textAt = (index: number): string => pick(TEXTS, index)

const NEWEST = Date.parse('2026-09-15T10:00:00+08:00')

/** Lists are newest first; a list of a few hundred records reaches back some weeks. */
export const timeAt = (index: number): string => new Date(NEWEST - index * 97 * 60_000).toISOString()
