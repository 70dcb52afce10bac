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
  for (const element of [svg, ...svg.querySelectorAll('*')]) dropOutsideReferences(element)
  fitToContainer(svg)
  return svg.outerHTML
}

/** `url(#gradient)` stays; any other address, and styles that place an element over the page, go. */
function dropOutsideReferences(element: Element): void {
  for (const { name, value } of [...element.attributes]) {
    const callsOut = /url\(\s*(?!['"]?\s*#)/i.test(value) || /@import|image-set/i.test(value)
    const leavesFrame = name === 'style' && (/position|inset|z-index/i.test(value) || value.includes('\\'))
    if (callsOut || leavesFrame) element.removeAttribute(name)
  }
  const isUse = element.localName === 'use'
  const address = element.getAttribute('href') ?? element.getAttribute('xlink:href')
  if (isUse && address && !address.trim().startsWith('#')) element.remove()
}

function fitToContainer(svg: SVGSVGElement): void {
  const width = Number.parseFloat(svg.getAttribute('width') ?? '')
  const height = Number.parseFloat(svg.getAttribute('height') ?? '')
  if (!svg.hasAttribute('viewBox') && width > 0 && height > 0) {
    svg.setAttribute('viewBox', `0 0 ${width} ${height}`)
  }
  if (!svg.hasAttribute('viewBox')) return
  svg.removeAttribute('width')
  svg.removeAttribute('height')
  svg.setAttribute('preserveAspectRatio', 'xMidYMid meet')
}
