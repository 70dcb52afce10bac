import {
  AlignmentType,
  BorderStyle,
  BuilderElement,
  Document,
  Math as Equation,
  ExternalHyperlink,
  HeadingLevel,
  type ILevelsOptions,
  type IParagraphOptions,
  type IRunOptions,
  type IRunStylePropertiesOptions,
  LevelFormat,
  LineRuleType,
  Packer,
  Paragraph,
  type ParagraphChild,
  ShadingType,
  Table,
  TableCell,
  TableLayoutType,
  TableRow,
  TextRun,
  VerticalAlignTable,
  WidthType,
} from 'docx'
import { latexToMath } from 'docx/math'
import { displayWidth } from './displayWidth'
import { type DocBlock, parseDocLines } from './docBlocks'
import { inlineLabel, inlinePlainText, parseInline } from './inlineText'
import { printableText } from './printableText'
import { assignWordLists, type WordList } from './wordLists'

// Lengths in twentieths of a point, font sizes in half-points, borders in eighths of a point.
const TEXT_WIDTH = 9026
const MIN_COLUMN_WIDTH = 560
const TEXT_SIZE = 22
const CELL_SIZE = 20
const CODE_SIZE = 18

const INK = '3D4451'
const GOLD = '8A6F3C'
const TEXT_FONT = { ascii: 'Calibri', hAnsi: 'Calibri', cs: 'Calibri', eastAsia: 'Microsoft YaHei' }
const CODE_FONT = { ascii: 'Courier New', hAnsi: 'Courier New', cs: 'Courier New', eastAsia: 'SimSun' }
const BULLETS = 'bullets'

const HEADINGS = [
  HeadingLevel.HEADING_1,
  HeadingLevel.HEADING_2,
  HeadingLevel.HEADING_3,
  HeadingLevel.HEADING_4,
  HeadingLevel.HEADING_5,
  HeadingLevel.HEADING_6,
]

/** The Word file of an answer, as base64. */
export function buildMessageDocx(title: string, markdown: string): Promise<string> {
  const blocks = parseDocLines(printableText(markdown))
  const lists = assignWordLists(blocks)
  const body = blocks.flatMap((block, index) =>
    renderBlock(block, lists, isListItem(blocks[index - 1]) ? 80 : 0),
  )
  const heading = new Paragraph({ text: printableText(title), heading: HeadingLevel.TITLE })
  return Packer.toBase64String(
    new Document({
      title: printableText(title),
      creator: '栖川',
      styles: { default: DEFAULT_STYLES },
      numbering: {
        config: [
          { reference: BULLETS, levels: ['•', '◦', '▪'].map(bulletLevel) },
          ...[...new Set(lists.values())].map(({ reference, start }) => ({
            reference,
            levels: [0, 1, 2].map(level => numberLevel(level, start)),
          })),
        ],
      },
      sections: [{ children: [heading, ...body] }],
    }),
  )
}

function headingStyle(size: number, before: number, after: number) {
  return {
    run: { size, bold: true, color: INK, font: TEXT_FONT },
    paragraph: { spacing: { before, after }, keepNext: true },
  }
}

const DEFAULT_STYLES = {
  document: {
    run: { size: TEXT_SIZE, font: TEXT_FONT, language: { value: 'en-US', eastAsia: 'zh-CN' } },
    paragraph: { spacing: { line: 264, lineRule: LineRuleType.AUTO } },
  },
  title: {
    run: { size: 40, bold: true, color: INK, font: TEXT_FONT },
    paragraph: {
      spacing: { after: 280 },
      border: { bottom: { style: BorderStyle.SINGLE, size: 8, color: GOLD, space: 8 } },
    },
  },
  heading1: headingStyle(32, 360, 140),
  heading2: headingStyle(28, 300, 120),
  heading3: headingStyle(25, 240, 100),
  heading4: headingStyle(23, 200, 80),
  heading5: headingStyle(22, 180, 80),
  heading6: headingStyle(22, 180, 80),
  hyperlink: { run: { color: '2F6F8F', underline: {} } },
}

const listIndent = (level: number, hanging: number) => ({
  paragraph: { indent: { left: 420 * (level + 1), hanging } },
})

const bulletLevel = (text: string, level: number): ILevelsOptions => ({
  level,
  format: LevelFormat.BULLET,
  text,
  alignment: AlignmentType.LEFT,
  style: { ...listIndent(level, 280), run: { font: 'Arial' } },
})

const numberLevel = (level: number, start: number): ILevelsOptions => ({
  level,
  start,
  format: LevelFormat.DECIMAL,
  text: `%${level + 1}.`,
  alignment: AlignmentType.LEFT,
  // With less room the text sticks to a number of two digits.
  style: listIndent(level, 400),
})

const isListItem = (block: DocBlock | undefined): boolean =>
  block?.kind === 'bullet' || block?.kind === 'ordered'

function renderBlock(
  block: DocBlock,
  lists: ReadonlyMap<DocBlock, WordList>,
  before: number,
): (Paragraph | Table)[] {
  switch (block.kind) {
    case 'heading':
      return [
        new Paragraph({
          text: inlinePlainText(block.text),
          heading: HEADINGS[block.level - 1] ?? 'Heading6',
        }),
      ]
    case 'para':
      return [new Paragraph({ children: inlineRuns(block.text), spacing: { before, after: 120 } })]
    case 'quote':
      return [
        new Paragraph({
          children: inlineRuns(block.text, { italics: true, color: '666666' }),
          border: { left: { style: BorderStyle.SINGLE, size: 12, color: 'D8D2C4', space: 8 } },
          indent: { left: 200 },
          spacing: { before, after: 120 },
        }),
      ]
    case 'bullet':
      return [listItem(block.text, BULLETS, block.indent)]
    case 'ordered':
      return [listItem(block.text, lists.get(block)?.reference ?? BULLETS, block.indent)]
    case 'code':
      return [...block.lines.map((line, index) => codeLine(line, index < keptTogether(block.lines))), gap(80)]
    case 'math':
      return [displayFormula(block)]
    case 'hr':
      return [
        new Paragraph({
          border: { bottom: { style: BorderStyle.SINGLE, size: 6, color: 'C9C2B2', space: 1 } },
          spacing: { before: 120, after: 160 },
        }),
      ]
    case 'table':
      return [renderTable(block), gap(40)]
  }
}

/** A formula as Word's own equation; null where Word has no form for it. */
function equation(latex: string): Equation | null {
  try {
    return new Equation({ children: latexToMath(latex) })
  } catch {
    return null
  }
}

function displayFormula({ latex, text }: Extract<DocBlock, { kind: 'math' }>): Paragraph {
  const formula = equation(latex)
  const paragraph = new Paragraph({
    children: formula ? [] : inlineText(text, { italics: true, size: TEXT_SIZE }),
    alignment: AlignmentType.CENTER,
    spacing: { before: 60, after: 120 },
  })
  // Within this element fractions and sums take their full height.
  if (formula) paragraph.addChildElement(new BuilderElement({ name: 'm:oMathPara', children: [formula] }))
  return paragraph
}

/** An empty paragraph, lower than a line of text. */
const gap = (after: number) => new Paragraph({ spacing: { after, line: 160, lineRule: LineRuleType.EXACT } })

const listItem = (text: string, reference: string, level: number) =>
  new Paragraph({ children: inlineRuns(text), numbering: { reference, level }, spacing: { after: 60 } })

/** How many lines stay on the page of the next one: all of a short listing, the beginning of a long one. */
const keptTogether = ({ length }: readonly string[]): number => (length <= 20 ? length - 1 : 3)

const codeLine = (text: string, keepNext: boolean) =>
  new Paragraph({
    keepNext,
    children: [new TextRun({ text: text || ' ', font: CODE_FONT, size: CODE_SIZE })],
    shading: { type: ShadingType.CLEAR, fill: 'F5F2EA' },
    spacing: { after: 0 },
  })

function inlineRuns(text: string, look: IRunStylePropertiesOptions = {}): ParagraphChild[] {
  return parseInline(text).flatMap((run): ParagraphChild[] => {
    const options: IRunOptions = { size: TEXT_SIZE, ...look }
    if (run.href) {
      const { color: _, ...linkLook } = options
      const children = [new TextRun({ ...linkLook, text: run.text, style: 'Hyperlink' })]
      return [new ExternalHyperlink({ link: run.href, children })]
    }
    const formula = run.latex === undefined ? null : equation(run.latex)
    if (formula) return [formula]
    return inlineText(run.text, {
      ...options,
      ...(run.bold && { bold: true }),
      ...((run.italics || run.latex) && { italics: true }),
      ...(run.strike && { strike: true }),
      ...(run.code && { font: CODE_FONT, shading: { type: ShadingType.CLEAR, fill: 'F2EFE8' } }),
    })
  })
}

const inlineText = (text: string, look: IRunOptions): TextRun[] =>
  text.split('\n').map((line, index) => new TextRun({ ...look, text: line, ...(index > 0 && { break: 1 }) }))

type TableBlock = Extract<DocBlock, { kind: 'table' }>

function renderTable({ rows, aligns }: TableBlock): Table {
  const columns = Array.from({ length: Math.max(1, rows[0]?.length ?? 0) }, (_, column) => column)
  const widths = columnWidths(columns.map(column => rows.map(row => row[column] ?? '')))
  const border = { style: BorderStyle.SINGLE, size: 4, color: 'D8D2C4' }
  return new Table({
    width: { size: TEXT_WIDTH, type: WidthType.DXA },
    columnWidths: widths,
    layout: TableLayoutType.FIXED,
    borders: {
      top: border,
      bottom: border,
      left: border,
      right: border,
      insideHorizontal: border,
      insideVertical: border,
    },
    rows: rows.map((row, index) => {
      const isHeader = index === 0
      const cells = columns.map(column => {
        const paragraph: IParagraphOptions = {
          children: inlineRuns(row[column] ?? '', { size: CELL_SIZE, ...(isHeader && { bold: true }) }),
          alignment: aligns[column] ?? 'left',
        }
        return new TableCell({
          children: [new Paragraph(paragraph)],
          width: { size: widths[column] ?? MIN_COLUMN_WIDTH, type: WidthType.DXA },
          verticalAlign: VerticalAlignTable.CENTER,
          margins: { top: 40, bottom: 40, left: 80, right: 80 },
          ...(isHeader && { shading: { type: ShadingType.CLEAR, fill: 'F2EFE8' } }),
        })
      })
      return new TableRow({ children: cells, tableHeader: isHeader, cantSplit: true })
    }),
  })
}

/** The text width shared out by what the columns hold, none too narrow for its numbers and words. */
export function columnWidths(columns: readonly (readonly string[])[]): number[] {
  const texts = columns.map(cells => cells.flatMap(cell => inlineLabel(cell).split('\n')))
  const needs = texts.map(cells => Math.max(2, ...cells.map(displayWidth)))
  const least = texts.map(cells => Math.max(MIN_COLUMN_WIDTH, ...cells.map(unbreakableWidth)))
  const allNeeds = sum(needs)
  const widths = needs.map((need, column) =>
    Math.max(least[column] ?? 0, Math.floor((TEXT_WIDTH * need) / allNeeds)),
  )
  const excess = sum(widths) - TEXT_WIDTH
  if (excess <= 0) return widths

  const isWide = (width: number, column: number) => width > (least[column] ?? 0)
  const wide = sum(widths.filter(isWide))
  const fitted = widths.map((width, column) =>
    isWide(width, column) ? width - Math.floor((excess * width) / wide) : width,
  )
  // With very many columns the wide ones would have to give up more than they have.
  const isTooMany = wide === 0 || fitted.some(width => width < MIN_COLUMN_WIDTH)
  return isTooMany ? widths.map(() => Math.floor(TEXT_WIDTH / widths.length)) : fitted
}

const sum = (values: readonly number[]): number => values.reduce((total, value) => total + value, 0)

/** What a cell needs so that no short text, number or word is broken; long addresses and the like may be. */
function unbreakableWidth(text: string): number {
  const parts = [text, ...(text.match(/[\w.,%+-]+/g) ?? [])]
  const longest = Math.max(...parts.map(displayWidth).filter(width => width <= 12), 0)
  return longest * 130 + 160
}
