const SHAPES = ['[[ ]]', '[( )]', '([ ])', '(( ))', '{{ }}', '[/ /]', '[ ]', '( )', '{ }'].map(shape =>
  shape.replace(/\S/g, '\\$&').replace(' ', ')("[^"\n]*"|(?:(?!--|==[=>]|-\\.).){1,200}?)('),
)
/** A part of a flowchart: its words end where a line, an arrow or another part follows the closing bracket. */
const PART = new RegExp(
  String.raw`(?<=[\p{L}\p{N}_]|subgraph \S{1,50} )(?:(${SHAPES.join(')|(')}))(?=\s*(?:$|[-=<&;]|:::))`,
  'gmu',
)

/** A line of a mind map with brackets among its words: "前端 (React)", "O(1) 查找". */
const REMARK = /^\s*[^\s()[\]{}"][^()[\]{}"]*\([^()]*\)/
/** One whose brackets are a shape: "a(b)", "root (a)", "::icon(fa fa-book)". */
const ROUND_PART = /^\s*(?:root |::)?[\w-]*\([^()]+\)\s*(?:%%.*)?$/

/** Nobody reads a longer one as a picture, and a malicious one would hold up the page. */
const MOST_LETTERS = 10_000

const quote = (words: string): string =>
  /^\s*"[^"]*"\s*$/.test(words) ? words : `"${words.replaceAll('"', '#quot;')}"`

const spellBrackets = (words: string): string =>
  words.replace(/[()[\]{}]/g, mark => `#${mark.charCodeAt(0)};`)

const changeWords = (source: string, change: (words: string) => string): string =>
  source.replace(PART, (...found) => {
    const [, opening = '', words = '', closing = ''] = found.filter(part => part !== undefined)
    return opening + change(words) + closing
  })

/** What a message says, what somebody is called, and the heading of a frame around messages. */
const MESSAGE_WORDS = /(?::|\bas |^[^\S\n]*(?:loop|alt|else|opt|par|and|critical|option|break|title) ).*/gm

/** A ";" among the words. Behind any other begins a part, a note or a message: "A->>B: x; B->>A: y". */
const LOOSE_SEMICOLON =
  /(?<!#\w{1,9});(?=[^\S\n]*\S)(?!\s*(?:%%|(?:participant|actor) (?<=^[^:\n]*)|note (?:over|left|right) |[^\s:;()]{1,50} ?-[->)]{1,4} ?[^\s:;(),]{1,50}:))/gim

function spellMessage(words: string): string {
  const spelt = words.replace(/#(?!\w+;)/g, '#35;')
  // Beside "\r" or "\conf" it is code, and in a formula a command.
  return /\\[a-mo-z]|\$\$/i.test(words) ? spelt : spelt.replace(/\\n(?=[^\s\\"])/g, '<br/>')
}

/**
 * "#" would begin a remark among the words of a message, so that "C# 代码" would read "C", and ";" the next message.
 * Quotes around a name and the "\n" of a flowchart would show.
 */
function mendMessages(source: string): string {
  const start = source.indexOf('sequenceDiagram')
  const messages = source
    .slice(start)
    // A flowchart has styles, a sequence of messages has none.
    .replace(/^[^\S\n]*(?:style|linkStyle|classDef|class) (?!.*->).*/gm, '')
    .replace(/(?<=^[^:\n]*\bas )"([^"\n]+)"(?=[^\S\n]*$)/gm, '$1')
    .replace(MESSAGE_WORDS, spellMessage)
    .replace(LOOSE_SEMICOLON, '#59;')
  return source.slice(0, start) + messages
}

/**
 * A diagram whose words are words. Models leave out the quotes around them, without which the first bracket, quote
 * or "end" among them means something to the renderer.
 */
export function mendDiagram(source: string, type: string): string {
  if (source.length > MOST_LETTERS) return source
  if (type === 'mindmap') {
    const spelt = source.replace(/.+/g, line =>
      REMARK.test(line) && !ROUND_PART.test(line) ? spellBrackets(line) : line,
    )
    return changeWords(spelt, spellBrackets)
  }
  if (type === 'sequence') return mendMessages(source)
  if (type === 'pie') return source.replace(/(?<=:\s*[\d.]+\s*)%\s*$/gm, '')
  if (type === 'xychart') {
    return source.replace(/(?<=^\s*x-axis.*\[)[^\]]+/m, names =>
      names.replace(/"[^"]*"|[^",\s][^",]*/g, quote),
    )
  }
  if (!type.startsWith('flowchart')) return source
  const quoted = source
    // Remarks, then the titles of groups that have no other name, then the words on arrows.
    .replace(/(?<=\s)%%(?!\{).*/g, '')
    .replace(/(?<=^\s*subgraph )(?!.*["[])[^;\n]*(?!;)\p{P}[^;\n]*/gmu, quote)
    .replace(/(?<=[-=.>] ?\|)[^|\n]+(?=\|)/g, quote)
  // As the name of a part, "end" would be the end of a group.
  return changeWords(quoted, quote).replace(/^(?!\s*end\s*;?\s*$).*\bend\b.*$/gm, line =>
    line.replace(/"[^"]*"|\bend\b/g, words => (words === 'end' ? 'End' : words)),
  )
}
