import PptxGenJS from 'pptxgenjs'
import { translate } from '../../core/i18n/translate'
import { parseDocLines } from './docBlocks'
import { printableText } from './printableText'
import { paginateSlideText, wrapSlideText } from './slidePages'

// Positions and sizes in inches, fonts and spacing in points.
const INK = '3D4451'
const GOLD = '8A6F3C'
const FONT = 'Arial'

/** The slide deck of an answer, as base64. */
export async function buildMessagePptx(title: string, markdown: string): Promise<string> {
  const deckTitle = printableText(title)
  const deck = new PptxGenJS()
  deck.defineLayout({ name: 'W16x9', width: 10, height: 5.625 })
  deck.layout = 'W16x9'
  deck.title = deckTitle
  deck.author = deck.company = '栖川'

  // Decides which country's shapes Chinese characters take.
  const lang = /\p{Script=Han}/u.test(deckTitle + markdown) ? 'zh-CN' : 'en-US'

  const pages = paginateSlideText(deckTitle, parseDocLines(printableText(markdown)))
  // The answer's own title, with nothing below it, would leave an empty slide: it goes on the cover.
  const opening = pages.length > 1 && pages[0]?.bullets.length === 0 ? pages.shift()?.title : undefined
  const credit = [opening !== deckTitle && opening, translate('由栖川生成')].filter(Boolean).join(' · ')

  const cover = deck.addSlide()
  cover.background = { color: 'F7F4EC' }
  const coverBox = { x: 0.7, y: 2, w: 8.6, h: 1.2 }
  cover.addText(deckTitle, { lang, ...coverBox, ...titleLook(deckTitle, coverBox.w, [36, 30, 24, 18]) })
  cover.addShape('rect', { x: 0.72, y: 3.15, w: 1.4, h: 0.05, fill: { color: GOLD } })
  cover.addText(credit, {
    lang,
    ...{ x: 0.72, y: 3.35, w: 8.5, h: 0.5 },
    ...{ fontFace: FONT, fontSize: 14, color: '8B8578', margin: 0 },
  })

  for (const page of pages) {
    const slide = deck.addSlide()
    slide.background = { color: 'FFFFFF' }
    const titleBox = { x: 0.55, y: 0.4, w: 8.9, h: 0.8 }
    const look = titleLook(page.title, titleBox.w, [26, 18, 14, 12])
    slide.addText(page.title, { lang, valign: look.fontSize < 26 ? 'top' : 'middle', ...titleBox, ...look })
    slide.addShape('rect', { x: 0.57, y: 1.15, w: 1.1, h: 0.045, fill: { color: GOLD } })
    if (page.bullets.length === 0) continue
    slide.addText(
      page.bullets.map(text => ({ text, options: { bullet: { characterCode: '2022' }, breakLine: true } })),
      {
        lang,
        ...{ x: 0.6, y: 1.45, w: 8.8, h: 3.7, margin: 0, valign: 'top' },
        ...{ fontFace: FONT, fontSize: 16, color: '4A5160', lineSpacing: 26, paraSpaceAfter: 6 },
      },
    )
  }
  return String(await deck.write({ outputType: 'base64' }))
}

/** The usual size for a title of one line; the longer it is, the smaller, so that it stays above its rule. */
function titleLook(title: string, width: number, sizes: readonly [number, ...number[]]) {
  const lines = (fontSize: number) => wrapSlideText(title, width * 72 - 20, fontSize).length
  const [usual, ...smaller] = sizes
  const fontSize = lines(usual) === 1 ? usual : (smaller.find(size => lines(size) <= 2) ?? sizes.at(-1))
  return { fontFace: FONT, fontSize: fontSize ?? usual, bold: true, color: INK, margin: 0 } as const
}
