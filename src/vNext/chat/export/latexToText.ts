import katex from 'katex'
import 'katex/contrib/mhchem'
import { decodeXmlEntities } from '../attachments/officeXml'

/** A formula as one line of readable text, for files without equations; what is no formula stays as it was. */
export function latexToText(latex: string): string {
  try {
    const markup = katex.renderToString(latex, { output: 'mathml', displayMode: true, strict: false })
    return textOf(readNodes(markup), true)
      .replace(/[^\S\n]+/g, ' ')
      .replace(/ ?\n ?/g, '\n')
      .trim()
  } catch {
    return latex.trim()
  }
}

interface MathNode {
  readonly tag: string
  readonly attributes: string
  readonly children: MathNode[]
  text: string
}

const TOKENS = /<(\/?)(\w+)([^<>]*?)(\/?)>|([^<]+)/g

/** The elements below the root of the renderer's own markup, which is always well formed. */
function readNodes(markup: string): MathNode[] {
  const node = (tag: string, attributes = ''): MathNode => ({ tag, attributes, children: [], text: '' })
  const root = node('root')
  const open = [root]
  for (const [, closing, tag = '', attributes, isEmpty, text] of markup.matchAll(TOKENS)) {
    const parent = open.at(-1) ?? root
    if (text !== undefined) parent.text += decodeXmlEntities(text)
    else if (closing) open.pop()
    else {
      const child = node(tag, attributes)
      parent.children.push(child)
      if (!isEmpty) open.push(child)
    }
  }
  return root.children
}

const SPACED_SIGNS = /^[-−+±∓×÷=≠≈≡∼≃≅∝<>≤≥≪≫∈∉∋⊂⊃⊆⊇∪∩∧∨→←↔⇒⇐⇔⟹⟸⟺⟶↦⊥∥⇌]$/
const LARGE_SIGNS = /^[∑∏∫∬∭∮⋃⋂]$/
/** Negative space, and signs such as "applied to". */
const HIDDEN_SIGNS = /[\u2000-\u200a]\u2063|[\u2061-\u2064\u200b]/g
const PLAIN_SIGNS = charMap('∣⋅', '|·')
const BOARD_LETTERS = charMap('CNQRZ', 'ℂℕℚℝℤ')
const VULGAR_FRACTIONS: Readonly<Record<string, string>> = {
  '1/2': '½',
  '1/3': '⅓',
  '2/3': '⅔',
  '1/4': '¼',
  '3/4': '¾',
  '1/5': '⅕',
  '1/6': '⅙',
  '1/8': '⅛',
}
const RAISED = charMap('0123456789+−=()ni′*∘', '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁼⁽⁾ⁿⁱ′*°')
const LOWERED = charMap('0123456789+−=()', '₀₁₂₃₄₅₆₇₈₉₊₋₌₍₎')
/** Signs over a letter, and the characters that put them there. */
const ACCENTS = charMap('⃗→^ˉ‾~˙¨ˇ', '\u20d7\u20d7\u0302\u0304\u0305\u0303\u0307\u0308\u030c')

function charMap(from: string, to: string): ReadonlyMap<string, string> {
  const target = [...to]
  return new Map(Array.from(from, (character, index) => [character, target[index] ?? character]))
}

const WORD = /^[\p{L}\p{M}\p{N}∂.%]+$/u
/** What a root takes whole, and a fraction or an index. */
const SINGLE = /^(?:[\d.]+|\p{Script=Han}+|\p{L}\p{M}*)$/u
const ATOM = /^(?:[\d.]+|\p{Script=Han}+|[d∂Δ]?\p{L}[\p{M}\p{No}′]*)$/u

/** The text of elements in a row. Signs have space around them, except in small print. */
function textOf(nodes: readonly MathNode[], isSpaced: boolean): string {
  let line = ''
  nodes.forEach((node, index) => {
    const before = nodes[index - 1]
    const next = nodes[index + 1]
    const isFenced = before?.tag === 'mo' && /^[([{|∣∥‖⟨]$/.test(before.text)
    const text = node.tag === 'mtable' ? tableText(node, isFenced) : nodeText(node, isSpaced)
    const isUnary = index === 0 || /[([{,=<>≤≥+−×÷±]\s*$/.test(line)
    if (node.tag === 'mo' && isSpaced && SPACED_SIGNS.test(text) && !isUnary) line += ` ${text} `
    else if (node.attributes.includes('separator')) line += `${text} `
    // "1/2mv²" would be another value than "(1/2)mv²".
    else if (isQuotient(node, text) && (isFactor(before) || isFactor(next) || next?.text === '(')) {
      line += `(${text})`
    } else if (isFunctionName(before) && node.tag !== 'mo') line += ` ${text}`
    else line += text
  })
  return line
}

const isQuotient = ({ tag }: MathNode, text: string): boolean => tag === 'mfrac' && text.includes('/')

const isFactor = (node: MathNode | undefined): boolean =>
  node !== undefined && !['mo', 'mspace', 'mtext'].includes(node.tag) && !isFunctionName(node)

/** Their names end with a sign that only says "applied to". */
function isFunctionName(node: MathNode | undefined): boolean {
  if (!node) return false
  return node.text === '\u2061' || isFunctionName(node.children[0]?.children.at(-1))
}

function nodeText(node: MathNode, isSpaced: boolean): string {
  const { tag, attributes, children } = node
  const [first, second, third] = children
  const part = (child: MathNode | undefined, spaced = isSpaced) => (child ? textOf([child], spaced) : '')
  switch (tag) {
    case 'annotation':
    case 'mphantom':
      return ''
    case 'mspace':
      return attributes.includes('newline') ? '\n' : /="(0\.[3-9]|[1-9])/.test(attributes) ? ' ' : ''
    case 'mfrac': {
      const [top, bottom] = [part(first, false), part(second, false)]
      // A binomial is written like a fraction without its line.
      if (attributes.includes('linethickness="0')) return `${top}, ${bottom}`
      const text = `${inBrackets(top, WORD)}/${inBrackets(bottom, ATOM)}`
      return VULGAR_FRACTIONS[text] ?? text
    }
    case 'msqrt':
      return `√${inBrackets(textOf(children, false), SINGLE)}`
    case 'mroot':
      return `${script(part(second, false), RAISED, '')}√${inBrackets(part(first, false), SINGLE)}`
    case 'msup':
      return part(first) + script(part(second, false), RAISED, '^')
    case 'msub':
    case 'munder':
      return part(first) + script(part(second, false), LOWERED, '_')
    case 'msubsup':
    case 'munderover': {
      const scripts = script(part(second, false), LOWERED, '_') + script(part(third, false), RAISED, '^')
      return `${part(first)}${scripts}${LARGE_SIGNS.test(part(first)) ? ' ' : ''}`
    }
    case 'mover': {
      const over = part(second, false)
      return part(first) + (ACCENTS.get(over) ?? script(over, RAISED, '^'))
    }
    default: {
      if (children.length > 0) return textOf(children, isSpaced)
      const text = node.text.replace(HIDDEN_SIGNS, '')
      const letters = attributes.includes('double-struck') ? BOARD_LETTERS : PLAIN_SIGNS
      return letters.get(text) ?? text
    }
  }
}

/** A matrix within its brackets, else lines below each other. */
function tableText(table: MathNode, isMatrix: boolean): string {
  const rows = table.children.map(row =>
    row.children
      .map(cell => textOf(cell.children, true).trim())
      .filter(text => text || isMatrix)
      .join(isMatrix ? ', ' : ' '),
  )
  return rows.join(isMatrix ? '; ' : '\n')
}

function script(text: string, characters: ReadonlyMap<string, string>, mark: '^' | '_' | ''): string {
  if (!text) return ''
  const small = Array.from(text, character => characters.get(character))
  if (small.every(character => character !== undefined)) return small.join('')
  return mark + inBrackets(text, mark === '_' ? WORD : ATOM)
}

const inBrackets = (text: string, unless: RegExp): string => (unless.test(text) ? text : `(${text})`)
