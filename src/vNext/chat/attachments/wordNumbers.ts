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
  /** Lists of the same kind go on counting where another has stopped. */
  readonly kind: string
  readonly levels: readonly Level[]
  /** Where it begins anew, by level. */
  readonly restarts: readonly (number | undefined)[]
}

/** The numbers that Word writes before paragraphs by itself, and which their text does not hold. */
export function paragraphNumbers(numbering: string, styles: string): (place: ListPlace) => string {
  const kinds = new Map(
    elements(numbering, 'abstractNum').map(xml => [attribute(xml, 'abstractNumId'), readLevels(xml)]),
  )
  const lists = new Map(
    elements(numbering, 'num').map(xml => [attribute(xml, 'numId'), readList(xml, kinds)]),
  )
  const styleOf = new Map(elements(styles, 'style').map(xml => [attribute(xml, 'styleId'), readStyle(xml)]))
  const counts = new Map<string, number[]>()
  const begun = new Set<string>()

  /** A style has what it does not say itself from the one that it builds on. */
  const placeOfStyle = (name: string | undefined, depth = 0): ListPlace => {
    const style = styleOf.get(name ?? '')
    if (!style || depth > 10) return {}
    const { basedOn, numId, ilvl } = style
    if (numId) return { style: name, numId, ilvl }
    const base = placeOfStyle(basedOn, depth + 1)
    return ilvl ? { ...base, ilvl } : base
  }

  return own => {
    const place = own.numId ? own : placeOfStyle(own.style)
    const list = lists.get(place.numId ?? '')
    if (!list || !place.numId) return ''
    const { kind, levels, restarts } = list
    const ofStyle = levels.findIndex(level => level.style !== undefined && level.style === place.style)
    const depth = Number(own.ilvl ?? place.ilvl ?? Math.max(0, ofStyle))
    const level = levels[depth]
    if (!level) return ''

    const count = counts.get(kind) ?? []
    counts.set(kind, count)
    if (!begun.has(place.numId)) {
      for (const at of restarts.keys()) if (restarts[at] !== undefined) delete count[at]
    }
    begun.add(place.numId)
    for (const at of count.keys()) {
      if (at > depth && depth < (levels[at]?.restartsAfter ?? MAX_LEVELS)) delete count[at]
    }
    const startOf = (at: number) => restarts[at] ?? levels[at]?.start ?? 1
    for (let above = 0; above < depth; above++) count[above] ??= startOf(above)
    count[depth] = (count[depth] ?? startOf(depth) - 1) + 1
    if (level.format === 'bullet') return ''
    return level.text.replace(/%(\d)/g, (_, digit) =>
      written(count[digit - 1] ?? 1, level.isInDigits ? '' : (levels[digit - 1]?.format ?? '')),
    )
  }
}

/** All elements of this name that hold others; cheap also where tags never end. */
export function elements(xml: string, tag: string): string[] {
  const parts = xml.split(`</w:${tag}>`).slice(0, -1)
  return parts.map(part => part.slice(Math.max(0, part.lastIndexOf(`<w:${tag} `))))
}

export const attribute = (xml: string, name: string): string =>
  new RegExp(`^<[^<>]*?\\sw:${name}="([^"]*)"`).exec(xml)?.[1] ?? ''

const value = (xml: string, tag: string): string | undefined =>
  new RegExp(`<w:${tag}\\s+w:val="([^"]*)"`).exec(xml)?.[1]

const readStyle = (xml: string) => ({
  basedOn: value(xml, 'basedOn'),
  numId: value(xml, 'numId'),
  ilvl: value(xml, 'ilvl'),
})

// What is read once and written before every paragraph must be short.
const MAX_LEVELS = 9
const MAX_LEVEL_TEXT = 100

function readLevels(xml: string): Level[] {
  const levels = elements(xml, 'lvl').slice(0, MAX_LEVELS)
  return levels.map(level => ({
    start: Number(value(level, 'start') ?? 1),
    format: value(level, 'numFmt') ?? 'decimal',
    text: (value(level, 'lvlText') ?? '').slice(0, MAX_LEVEL_TEXT),
    style: value(level, 'pStyle'),
    restartsAfter: Number(value(level, 'lvlRestart') ?? MAX_LEVELS),
    isInDigits: /<w:isLgl\s*\/>/.test(level),
  }))
}

function readList(xml: string, kinds: ReadonlyMap<string, readonly Level[]>): List {
  const kind = value(xml, 'abstractNumId') ?? ''
  const levels = [...(kinds.get(kind) ?? [])]
  const restarts: (number | undefined)[] = []
  for (const override of elements(xml, 'lvlOverride')) {
    const at = Number(attribute(override, 'ilvl'))
    if (at >= MAX_LEVELS) continue
    const start = value(override, 'startOverride')
    const [level] = readLevels(override)
    if (start) restarts[at] = Number(start)
    if (level) levels[at] = level
  }
  return { kind, levels, restarts }
}

const DIGITS = '零一二三四五六七八九十百'
const [ZERO = '', TEN = '', HUNDRED = ''] = [DIGITS[0], DIGITS[10], DIGITS[11]]
const ROMAN = {
  m: 1000,
  cm: 900,
  d: 500,
  cd: 400,
  c: 100,
  xc: 90,
  l: 50,
  xl: 40,
  x: 10,
  ix: 9,
  v: 5,
  iv: 4,
  i: 1,
}

function written(number: number, format: string): string {
  if (/^(chinese|japanese|taiwanese)Counting|^ideographDigital/.test(format)) return chinese(number)
  if (format === 'ideographTraditional') return '甲乙丙丁戊己庚辛壬癸'[number - 1] ?? String(number)
  if (format.startsWith('decimalEnclosedCircle') && number <= 20) return String.fromCodePoint(0x245f + number)
  if (format === 'decimalZero') return String(number).padStart(2, '0')
  const small = format.endsWith('Letter') ? letters(number) : format.endsWith('Roman') ? roman(number) : ''
  return (format.startsWith('upper') ? small.toUpperCase() : small) || String(number)
}

/** Up to 999, as articles of laws are counted. */
function chinese(number: number): string {
  const [hundreds, tens, ones] = [Math.floor(number / 100), Math.floor(number / 10) % 10, number % 10]
  if (number === 0) return ZERO
  if (hundreds > 9) return String(number)
  const hundred = hundreds > 0 ? DIGITS[hundreds] + HUNDRED : ''
  if (tens === 0) return hundred + (ones > 0 ? (hundred && ZERO) + DIGITS[ones] : '')
  return `${hundred}${tens > 1 || hundred ? DIGITS[tens] : ''}${TEN}${ones > 0 ? DIGITS[ones] : ''}`
}

/** a, b, … z, aa, bb, … */
const letters = (number: number): string =>
  String.fromCharCode(97 + ((number - 1) % 26)).repeat(Math.min(9, Math.ceil(number / 26)))

function roman(number: number): string {
  if (number > 3999) return ''
  let [rest, text] = [number, '']
  for (const [sign, worth] of Object.entries(ROMAN)) {
    for (; rest >= worth; rest -= worth) text += sign
  }
  return text
}
