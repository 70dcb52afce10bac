import DOMPurify, { type Config } from 'dompurify'
import { createCodeReader } from './codeReader'
import { withStylesAtParts } from './ownStyles'

/** A remark may stand before it, and what kind of file it is. */
const SVG_START = /^\s*(?:<[?!][^<]*>\s*)*<svg[\s>]/i
/** What goes on behind its drawing is a page, whose source somebody wants to read. */
const SVG_END = /<\/svg\s*>\s*(?:<!--[^<]*-->\s*)*$/i
/** Neither an icon that is taken from elsewhere nor one that is kept for later: both would be an empty card. */
const SEEN = ':is(path, rect, circle, ellipse, line, polyline, polygon, text, image):not(:is(defs, symbol) *)'

export const isSvgMarkup = (code: string): boolean => SVG_START.test(code)

/** Whether the first drawing has its end, and not just one within it. */
export function hasSvgClosingTag(text: string): boolean {
  let depth = 0
  for (const [tag] of text.matchAll(/<svg[\s>]|<\/svg\s*>/gi)) {
    depth += tag.startsWith('</') ? -1 : 1
    if (depth === 0) return true
  }
  return false
}

const readCode = createCodeReader()

/**
 * Moves drawings from the running text into code blocks of their own, where they are drawn.
 * @param isGrowing the last drawing may still get its end
 */
export function fenceInlineSvg(text: string, isGrowing = false): string {
  if (!text.includes('<svg')) return text
  const { code } = readCode(text)
  const closing = /<\/svg\s*>/gi
  let fenced = ''
  let position = 0
  for (const { index } of text.matchAll(/<svg[\s>]/gi)) {
    if (index < position || code.some(({ start, end }) => start <= index && index < end)) continue
    closing.lastIndex = index
    const isClosed = closing.test(text)
    if (!isClosed && !isGrowing) break
    const end = isClosed ? closing.lastIndex : text.length
    fenced += `${text.slice(position, index)}\n\n\`\`\`svg\n${text.slice(index, end)}`
    position = end
    if (isClosed) fenced += '\n```\n\n'
  }
  return fenced + text.slice(position)
}

/** What runs, moves or fetches. */
const FORBIDDEN_TAGS = ['animate', 'animateTransform', 'animateMotion', 'set', 'feImage']

/** A drawing by a model, without anything that runs, moves, calls out or leaves its frame; null if nothing is left. */
export function sanitizeInlineSvg(text: string): string | null {
  if (!isSvgMarkup(text) || !SVG_END.test(text)) return null
  const svg = readSvg(withStylesAtParts(text), {
    USE_PROFILES: { svg: true, svgFilters: true },
    FORBID_TAGS: [...FORBIDDEN_TAGS, 'foreignObject', 'style'],
    // Without styles of its own it could only mean the page's.
    FORBID_ATTR: ['class'],
  })
  if (!svg || svg.nextElementSibling) return null

  for (const link of svg.querySelectorAll('a')) link.replaceWith(...link.childNodes)
  renameTargets(dropOutsideReferences(svg))
  if (!svg.querySelector(SEEN)) return null
  dropNestedPaint(svg)
  fitToContainer(svg)
  return svg.outerHTML
}

/** A drawing that came as an address, cleaned like all others; null if it cannot be read. */
export function sanitizeSvgAddress(address: string): string | null {
  const [, coding, data = ''] = /^\s*data:image\/svg\+xml([^,]*),([\s\S]*)$/i.exec(address) ?? []
  try {
    const svg = sanitizeInlineSvg(
      /;base64\s*$/i.test(coding ?? '') ? decodeBase64(data) : decodeURIComponent(data),
    )
    const named = svg?.replace(/^<svg(?![^>]* xmlns=)/, '<svg xmlns="http://www.w3.org/2000/svg"')
    return named ? `data:image/svg+xml,${encodeURIComponent(named)}` : null
  } catch {
    // Neither Base64 nor an escaped text.
    return null
  }
}

const decodeBase64 = (data: string): string =>
  new TextDecoder().decode(Uint8Array.from(atob(data), character => character.charCodeAt(0)))

/** HTML that the words of a diagram may use. */
const WORD_TAGS = [
  'p div span br hr h1 h2 h3 h4 h5 h6 ul ol li pre blockquote table thead tbody tr th td',
  'b strong i em u s del ins mark small sub sup code kbd',
].flatMap(tags => tags.split(' '))

/** The same for a diagram, whose words may be HTML and whose links stay. */
export function sanitizeDiagram(text: string): string | null {
  const svg = readSvg(text, {
    USE_PROFILES: { svg: true, svgFilters: true, mathMl: true },
    FORBID_TAGS: FORBIDDEN_TAGS,
    ADD_TAGS: ['foreignObject', ...WORD_TAGS],
    ADD_ATTR: ['data-look'],
    HTML_INTEGRATION_POINTS: { foreignobject: true },
  })
  if (!svg) return null

  for (const style of svg.querySelectorAll('style')) {
    // Written anew, since a browser skips elements within it, whose words would make others look harmless here.
    style.textContent = callsOut(style.textContent) ? '' : style.textContent
  }
  for (const link of svg.querySelectorAll('a')) {
    link.setAttribute('target', '_blank')
    link.setAttribute('rel', 'noopener noreferrer')
  }
  // Measured without the styles of other formulas, with which it would be too large, and in Safari in another place.
  for (const formula of svg.querySelectorAll('.katex')) formula.removeAttribute('class')
  renameTargets(dropOutsideReferences(svg), svg.id)
  fitDiagram(svg)
  return svg.outerHTML
}

function readSvg(text: string, config: Config): SVGSVGElement | null {
  const holder = document.createElement('template')
  holder.innerHTML = DOMPurify.sanitize(text.trim(), { ...config, ALLOW_DATA_ATTR: false })
  return holder.content.querySelector('svg')
}

/** What styles may call. Any other function might fetch something, also one that is yet to be invented. */
const HARMLESS_CALLS = new Set(
  [
    'rgb rgba hsl hsla hwb lab lch oklab oklch color color-mix linear-gradient radial-gradient conic-gradient',
    'var calc min max clamp matrix translate translatex translatey rotate scale scalex scaley skew skewx skewy',
    'blur brightness contrast drop-shadow grayscale hue-rotate invert opacity saturate sepia',
    'inset circle ellipse polygon path rect cubic-bezier steps',
  ].flatMap(names => names.split(' ')),
)

/** A backslash can spell a name in a way that only the browser reads. */
function callsOut(styles: string): boolean {
  if (/\\|@(?!keyframes)/.test(styles)) return true
  const calls = styles.matchAll(/(?<![\w-])([\w-]+)\((\s*['"]?#)?/g)
  return Array.from(calls).some(([, name = '', ownPart]) =>
    name.toLowerCase() === 'url' ? !ownPart : !HARMLESS_CALLS.has(name.toLowerCase()),
  )
}

/** Names and words, which nobody reads as styles. */
const WORDS = /^(?:id|class|name|title|aria-.*|data-.*)$/

/**
 * Without what calls out or places an element over the page. The rest stays: white words need their dark ground.
 * A ";" within quotes cuts a style in two, of which both are asked: neither may call out.
 */
const harmlessStyles = (styles: string): string =>
  styles
    .split(';')
    .filter(style => !callsOut(style) && !/position|inset|z-index/i.test(style))
    .join(';')

/** `url(#gradient)` stays; any other address goes. */
function dropOutsideReferences(svg: SVGSVGElement): readonly Element[] {
  for (const image of svg.querySelectorAll('image')) {
    const address = image.getAttribute('href') ?? image.getAttribute('xlink:href') ?? ''
    // A drawing within the drawing would come in uncleaned.
    if (!/^\s*data:image\/(?!svg)/i.test(address)) image.remove()
  }
  const elements = [svg, ...svg.querySelectorAll('*')]
  for (const element of elements) {
    const styles = harmlessStyles(element.getAttribute('style') ?? '')
    if (styles) element.setAttribute('style', styles)
    else element.removeAttribute('style')
    for (const { name, value } of [...element.attributes]) {
      const isAddress = /^(?:xlink:)?href$/.test(name)
      const leavesFile = isAddress
        ? !['image', 'a'].includes(element.localName) && !/^\s*#/.test(value)
        : !WORDS.test(name) && callsOut(value)
      if (leavesFile) element.removeAttribute(name)
    }
  }
  return elements
}

const PAINT = 'mask, pattern, clipPath, marker'

/**
 * Each mask within a mask multiplies the work of painting: ten levels of ten are more than a lifetime. What such
 * an element holds may refer to a colour gradient or a filter of its drawing, and to nothing else.
 */
function dropNestedPaint(svg: SVGSVGElement): void {
  const simple = new Set(
    Array.from(svg.querySelectorAll('linearGradient, radialGradient, filter'), ({ id }) => id),
  )
  for (const element of svg.querySelectorAll(`:is(${PAINT}), :is(${PAINT}) *`)) {
    for (const { name, value } of [...element.attributes]) {
      const targets = Array.from(
        value.matchAll(/(?:^\s*|url\(\s*['"]?\s*)#([^'")\s]*)/gi),
        match => match[1] ?? '',
      )
      const isReference = /href$/.test(name) || /url\(/i.test(value)
      if (isReference && targets.some(target => !simple.has(target))) element.removeAttribute(name)
    }
  }
}

let lastDrawing = 0

/**
 * All drawings share the page: "#gradient" would mean the one of the first drawing that has it, and an element named
 * "Capacitor" the phone shell. What holds the renderer's own name keeps it for the styles.
 */
function renameTargets(elements: readonly Element[], ownName = ''): void {
  const prefix = `drawing-${++lastDrawing}-`
  const names = new Map<string, string>()
  for (const [index, element] of elements.entries()) {
    const { id } = element
    if (!id || (ownName && id.includes(ownName))) continue
    element.id = prefix + index
    // Of several with one name, the first is meant.
    if (!names.has(id)) names.set(id, element.id)
  }
  const rename = (reference: string, before: string, name: string) => {
    const newName = names.get(name)
    return newName ? before + newName : reference
  }
  for (const { attributes } of elements) {
    for (const attribute of attributes) {
      const reference = attribute.localName === 'href' ? /^(\s*#)(\S+)/ : /(url\(\s*['"]?#)([^'")\s]+)/gi
      attribute.value = attribute.value.replace(reference, rename)
    }
  }
}

const LEAST_WIDTH_PX = 240

/** The width at which letters have the size they were drawn with; a drawing without one may be of any scale. */
function naturalWidth(svg: SVGSVGElement): number {
  const [, width] = /^\s*([\d.]+)(?:px)?\s*$/.exec(svg.getAttribute('width') ?? '') ?? []
  const [, , boxWidth] = (svg.getAttribute('viewBox') ?? '').trim().split(/[\s,]+/)
  return Number(width) || Math.max(Number(boxWidth) || 0, LEAST_WIDTH_PX)
}

/** "100%" is a part of the page that a drawing was made for, and "12cm" tells nothing. */
const pixelsOf = (size: string | null, page: number): number =>
  size?.endsWith('%') ? page : Number(size?.replace('px', ''))

/** At most as wide as where it stands, and not blown up. */
function fitToContainer(svg: SVGSVGElement): void {
  const width = pixelsOf(svg.getAttribute('width'), 800)
  const height = pixelsOf(svg.getAttribute('height'), 600)
  if (!svg.hasAttribute('viewBox') && width > 0 && height > 0) {
    svg.setAttribute('viewBox', `0 0 ${width} ${height}`)
  }
  if (!svg.hasAttribute('viewBox')) return
  svg.style.maxWidth = `${naturalWidth(svg)}px`
  for (const size of ['width', 'height', 'min-width', 'min-height']) {
    svg.removeAttribute(size)
    svg.style.removeProperty(size)
  }
  svg.setAttribute('preserveAspectRatio', 'xMidYMid meet')
}

/** The size of a diagram's letters where it is as large as it was drawn, and the least one that can be read. */
const LETTERS_PX = 16
const LEAST_LETTERS_PX = 11
const COMFORTABLE_HEIGHT_PX = 480

/** As large as there is room for, but never with letters that nobody can read: then its card scrolls. */
function fitDiagram(svg: SVGSVGElement): void {
  svg.classList.add('qc-diagram')
  const [, , width = 0, height = 0] = (svg.getAttribute('viewBox') ?? '')
    .trim()
    .split(/[\s,]+/)
    .map(Number)
  if (!(width > 0) || !(height > 0)) return
  const least = LEAST_LETTERS_PX / LETTERS_PX
  const scale = Math.min(1, Math.max(COMFORTABLE_HEIGHT_PX / height, (least + 1) / 2))
  svg.removeAttribute('width')
  svg.removeAttribute('height')
  svg.style.maxWidth = 'none'
  svg.style.width = `max(${Math.round(width * least)}px, min(100%, ${Math.round(width * scale)}px))`
}
