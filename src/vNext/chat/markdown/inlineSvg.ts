import DOMPurify from 'dompurify'

const FENCED = /(```[\s\S]*?(?:```|$))/
const RAW_DRAWING = /<svg[\s>][\s\S]*?<\/svg\s*>/gi
const SVG_START = /^\s*<svg[\s>]/i

export const isSvgMarkup = (code: string): boolean => SVG_START.test(code)

export const hasSvgClosingTag = (text: string): boolean => /<\/svg\s*>/i.test(text)

/** Moves drawings from the running text into code blocks of their own, where they are drawn. */
export function fenceInlineSvg(text: string): string {
  if (!text.includes('<svg')) return text
  return text
    .split(FENCED)
    .map((stretch, index) =>
      index % 2 === 0 ? stretch.replace(RAW_DRAWING, svg => `\n\n\`\`\`svg\n${svg}\n\`\`\`\n\n`) : stretch,
    )
    .join('')
}

/** A drawing by a model, without anything that runs, moves, calls out or leaves its frame; null if nothing is left. */
export function sanitizeInlineSvg(text: string): string | null {
  if (!isSvgMarkup(text)) return null
  const holder = document.createElement('template')
  holder.innerHTML = DOMPurify.sanitize(text.trim(), {
    USE_PROFILES: { svg: true, svgFilters: true },
    FORBID_TAGS: ['foreignObject', 'style', 'animate', 'animateTransform', 'animateMotion', 'set', 'feImage'],
  })
  const svg = holder.content.querySelector('svg')
  if (!svg?.hasChildNodes()) return null

  for (const link of svg.querySelectorAll('a')) link.replaceWith(...link.childNodes)
  for (const image of svg.querySelectorAll('image')) {
    const address = image.getAttribute('href') ?? image.getAttribute('xlink:href') ?? ''
    if (!/^\s*data:image\//i.test(address)) image.remove()
  }
  const elements = [svg, ...svg.querySelectorAll('*')]
  for (const element of elements) dropOutsideReferences(element)
  renameTargets(elements)
  fitToContainer(svg)
  return svg.outerHTML
}

/** `url(#gradient)` stays; any other address, and styles that place an element over the page, go. */
function dropOutsideReferences(element: Element): void {
  for (const { name, value } of [...element.attributes]) {
    // A backslash can spell "url" in a way that only the browser reads.
    const callsOut = /url\(\s*(?!['"]?\s*#)|@import|image-set|\\/i.test(value)
    const leavesFile = /^(?:xlink:)?href$/.test(name) && element.localName !== 'image' && !/^\s*#/.test(value)
    const leavesFrame = name === 'style' && /position|inset|z-index/i.test(value)
    if (callsOut || leavesFile || leavesFrame) element.removeAttribute(name)
  }
}

let lastDrawing = 0

/** All drawings share the page: "#gradient" would mean the one of the first drawing that has it. */
function renameTargets(elements: readonly Element[]): void {
  const prefix = `drawing-${++lastDrawing}-`
  const names = new Set(elements.map(({ id }) => id).filter(Boolean))
  const rename = (reference: string, before: string, name: string) =>
    names.has(name) ? before + prefix + name : reference
  for (const element of elements) {
    if (element.id) element.id = prefix + element.id
    for (const attribute of element.attributes) {
      const reference = attribute.localName === 'href' ? /^(\s*#)(\S+)/ : /(url\(\s*['"]?#)([^'")\s]+)/g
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

/** At most as wide as where it stands, and not blown up. */
function fitToContainer(svg: SVGSVGElement): void {
  const width = Number.parseFloat(svg.getAttribute('width') ?? '')
  const height = Number.parseFloat(svg.getAttribute('height') ?? '')
  if (!svg.hasAttribute('viewBox') && width > 0 && height > 0) {
    svg.setAttribute('viewBox', `0 0 ${width} ${height}`)
  }
  if (!svg.hasAttribute('viewBox')) return
  svg.style.maxWidth = `${naturalWidth(svg)}px`
  svg.removeAttribute('width')
  svg.removeAttribute('height')
  svg.setAttribute('preserveAspectRatio', 'xMidYMid meet')
}
