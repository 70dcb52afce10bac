import { translate } from '../../core/i18n/translate'
import type { DocBlock } from './docBlocks'
import { inlinePlainText } from './inlineText'

export interface SlidePage {
  readonly title: string
  readonly bullets: readonly string[]
}

/** In points. */
const BODY = { width: 590, height: 250, fontSize: 16, lineHeight: 26, bulletSpace: 6 } as const

const POINTS_PER_PIXEL = 0.75

/** Headings begin slides; what does not fit goes on under the same title. */
export function paginateSlideText(deckTitle: string, blocks: readonly DocBlock[]): SlidePage[] {
  const pages: { title: string; bullets: string[] }[] = []
  let title = deckTitle
  let used = 0
  const startPage = (pageTitle: string) => {
    const page = { title: pageTitle, bullets: [] }
    pages.push(page)
    used = 0
    return page
  }

  for (const block of blocks) {
    if (block.kind === 'heading') {
      title = inlinePlainText(block.text)
      startPage(title)
      continue
    }
    for (const text of slideLinesOfBlock(block)) {
      let rest = text
      while (rest) {
        const page = pages.at(-1) ?? startPage(title)
        const lines = wrapSlideText(rest)
        const room = Math.floor((BODY.height - used - BODY.bulletSpace) / BODY.lineHeight)
        if (room >= 1) {
          const end =
            room < lines.length ? wordStart(rest, lines.slice(0, room).join('').length) : rest.length
          page.bullets.push(rest.slice(0, end).trimEnd())
          used += Math.min(room, lines.length) * BODY.lineHeight + BODY.bulletSpace
          rest = rest.slice(end).trimStart()
        }
        if (rest) startPage(translate('{title}（续）', { title }))
      }
    }
  }
  if (pages.length > 0) return pages
  return [{ title: deckTitle, bullets: [translate('（本条回答没有可放入幻灯片的文字）')] }]
}

/** The texts that a block puts on a slide, each a bullet of its own. */
function slideLinesOfBlock(block: Exclude<DocBlock, { kind: 'heading' }>): string[] {
  switch (block.kind) {
    case 'table':
      return block.rows
        .map(row => row.map(inlinePlainText).filter(Boolean).join('\u3000').replaceAll('\n', ' '))
        .filter(Boolean)
    case 'math':
      return block.text.split('\n')
    case 'code':
      return block.lines.filter(line => line.trim())
    case 'hr':
      return []
    case 'ordered':
      return [`${block.num}. ${inlinePlainText(block.text)}`]
    default:
      return inlinePlainText(block.text).split('\n').filter(Boolean)
  }
}

/** The lines that a text takes in a box of this width, both in points. */
export function wrapSlideText(
  text: string,
  maxWidth: number = BODY.width,
  fontSize: number = BODY.fontSize,
): string[] {
  const widthOf = textMeasure(fontSize)
  return text.split('\n').flatMap(source => {
    const lines: string[] = []
    let line = ''
    for (const character of source) {
      if (line && widthOf(line + character) > maxWidth) {
        lines.push(line)
        line = ''
      }
      line += character
    }
    return [...lines, line]
  })
}

/** The nearest position at or before this one that does not halve a word or an address. */
function wordStart(text: string, at: number): number {
  const word = /[!-~]+$/.exec(text.slice(0, at))
  return word && /^[!-~]/.test(text.slice(at)) ? word.index || at : at
}

let pen: CanvasRenderingContext2D | null | undefined

function textMeasure(fontSize: number): (text: string) => number {
  pen ??= globalThis.document?.createElement('canvas').getContext('2d')
  if (!pen) return text => Array.from(text, estimatedWidth).reduce((sum, width) => sum + width * fontSize, 0)
  const ready = pen
  ready.font = `${fontSize}pt Arial`
  return text => ready.measureText(text).width * POINTS_PER_PIXEL
}

function estimatedWidth(character: string): number {
  if (/\s/.test(character)) return 0.35
  return character > '\u00ff' ? 1 : 0.68
}
