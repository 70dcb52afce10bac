/** What a paragraph says of its number: its style, its list, and how deep it stands in it. */
export interface ListPlace {
  style?: string
  numId?: string
  ilvl?: string
}

interface Level {
  readonly start: number
  readonly format: string
  /** Such as "第%1条" or "%1.%2". */
  readonly text: string
  readonly style: string | undefined
  /** How many of the upper levels begin it anew: none where articles are counted through all chapters. */
  readonly restartsAfter: number
  /** Below "第一章" stands "1.1", not "一.1". */
  readonly isInDigits: boolean
}

interface List {
  readonly levels: (Level | undefined)[]
  /** The number of each level so far. Lists of one kind share it: they go on where another has stopped. */
  readonly counts: number[]
  /** The levels that begin anew with its first paragraph there. */
  readonly restarts: Set<number>
  /** The style whose list has the levels, where this one has none itself. */
  readonly style: string | undefined
}

/** The numbers that Word writes before paragraphs by itself, and which their text does not hold. */
export function paragraphNumbers(numbering: string, styles: string): (place: ListPlace) => string {
  const kinds = new Map(
    elements(numbering, 'abstractNum').map(xml => [attribute(xml, 'abstractNumId'), readList(xml)]),
  )
  const lists = new Map(
    elements(numbering, 'num').map(xml => {
      const kind = kinds.get(value(xml, 'abstractNumId') ?? '')
      return [attribute(xml, 'numId'), readList(xml, kind)]
    }),
  )
  const styleOf = new Map(elements(styles, 'style').map(xml => [attribute(xml, 'styleId'), readStyle(xml)]))

  /** A style has what it does not say itself from the one that it builds on. */
  const placeOfStyle = (name = '', depth = 0): ListPlace => {
    const style = styleOf.get(name)
    if (!style || depth > 10) return {}
    if (style.numId) return { ...style, style: name }
    const base = placeOfStyle(style.basedOn, depth + 1)
    return style.ilvl ? { ...base, ilvl: style.ilvl } : base
  }

  return own => {
    const place = own.numId ? own : placeOfStyle(own.style)
    const named = lists.get(place.numId ?? '')
    const list = named?.style ? lists.get(styleOf.get(named.style)?.numId ?? '') : named
    if (!list) return ''
    const { levels, counts, restarts } = list
    const ofStyle = levels.findIndex(level => level?.style !== undefined && level.style === place.style)
    const depth = Number(own.ilvl ?? place.ilvl ?? Math.max(0, ofStyle))
    const level = levels[depth]
    if (!level) return ''

    if (restarts.delete(depth)) delete counts[depth]
    for (const at of counts.keys()) {
      if (at > depth && depth < (levels[at]?.restartsAfter ?? MAX_LEVELS)) delete counts[at]
    }
    for (let above = 0; above < depth; above++) counts[above] ??= levels[above]?.start ?? 1
    counts[depth] = (counts[depth] ?? level.start - 1) + 1
    if (level.format === 'bullet') return ''
    return level.text.replace(/%(\d)/g, (_, digit) =>
      written(counts[digit - 1] ?? 1, level.isInDigits ? '' : (levels[digit - 1]?.format ?? '')),
    )
  }
}

// More than any document needs; files can hold millions of empty ones.
const MAX_ELEMENTS = 50_000

/** All elements of this name that hold others; cheap also where tags never end. */
export function elements(xml: string, tag: string): string[] {
  const parts = xml.split(`</w:${tag}>`, MAX_ELEMENTS).slice(0, -1)
  return parts.map(part => part.slice(Math.max(0, part.lastIndexOf(`<w:${tag} `))))
}

export const attribute = (xml: string, name: string): string =>
  new RegExp(`^<[^<>]*?\\sw:${name}="([^"]*)"`).exec(xml)?.[1] ?? ''

const value = (xml: string, tag: string, pattern = '[^"]*'): string | undefined =>
  new RegExp(`<w:${tag}\\s+w:val="(${pattern})"`).exec(xml)?.[1]

const readStyle = (xml: string) => ({
  basedOn: value(xml, 'basedOn'),
  numId: value(xml, 'numId'),
  ilvl: value(xml, 'ilvl'),
})

// What is read once and written before every paragraph must be short.
const MAX_LEVELS = 9
const MAX_LEVEL_TEXT = 100
const WHOLE_NUMBER = '\\d{1,5}'

/** A list, or a kind of lists; it has from its kind what it does not say itself. */
function readList(xml: string, kind?: List): List {
  const levels = [...(kind?.levels ?? [])]
  for (const level of elements(xml, 'lvl')) {
    const depth = Number(attribute(level, 'ilvl'))
    if (depth >= MAX_LEVELS) continue
    levels[depth] = {
      // Word leaves out a start of 0.
      start: Number(value(level, 'start', WHOLE_NUMBER) ?? 0),
      format: value(level, 'numFmt') ?? 'decimal',
      text: (value(level, 'lvlText') ?? '').slice(0, MAX_LEVEL_TEXT),
      style: value(level, 'pStyle'),
      restartsAfter: Number(value(level, 'lvlRestart', WHOLE_NUMBER) ?? MAX_LEVELS),
      isInDigits: /<w:isLgl\s*\/>/.test(level),
    }
  }
  const restarts = new Set<number>()
  for (const override of elements(xml, 'lvlOverride')) {
    const depth = Number(attribute(override, 'ilvl'))
    const [level, start] = [levels[depth], value(override, 'startOverride', WHOLE_NUMBER)]
    if (!level || !start) continue
    levels[depth] = { ...level, start: Number(start) }
    restarts.add(depth)
  }
  const { counts, style } = kind ?? { counts: [], style: value(xml, 'numStyleLink') }
  return { levels, counts, restarts, style }
}

const ROMAN = { d: 500, cd: 400, c: 100, xc: 90, l: 50, xl: 40, x: 10, ix: 9, v: 5, iv: 4, i: 1 }

function written(number: number, format: string): string {
  const digits = String(number)
  if (format === 'none') return ''
  if (format === 'decimalZero') return digits.padStart(2, '0')
  if (format === 'ideographTraditional') return '甲乙丙丁戊己庚辛壬癸'[number - 1] ?? digits
  if (format.startsWith('decimalEnclosedCircle')) return '①②③④⑤⑥⑦⑧⑨⑩⑪⑫⑬⑭⑮⑯⑰⑱⑲⑳'[number - 1] ?? digits
  if (/^(chinese|japanese|taiwanese)Counting|^ideographDigital/.test(format)) {
    return number < 1000 ? chinese(number).replace(/^一十/, '十') : digits
  }
  const small = format.endsWith('Letter') ? letters(number) : format.endsWith('Roman') ? roman(number) : ''
  return (format.startsWith('upper') ? small.toUpperCase() : small) || digits
}

/** 120 is 一百二十, 102 is 一百零二; 12 is still 一十二, as it is within 112. */
function chinese(number: number): string {
  const [unit, sign] = number < 10 ? [1, ''] : number < 100 ? [10, '十'] : [100, '百']
  const rest = number % unit
  const following = rest ? (rest < unit / 10 ? '零' : '') + chinese(rest) : ''
  return '零一二三四五六七八九'[Math.floor(number / unit)] + sign + following
}

/** a, b, … z, aa, bb, … */
const letters = (number: number): string =>
  String.fromCharCode(97 + ((number - 1) % 26)).repeat(Math.min(9, Math.ceil(number / 26)))

function roman(number: number): string {
  let [rest, text] = [number < 900 ? number : 0, '']
  for (const [sign, worth] of Object.entries(ROMAN)) {
    for (; rest >= worth; rest -= worth) text += sign
  }
  return text
}
