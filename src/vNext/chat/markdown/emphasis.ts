import { attention } from 'micromark-core-commonmark'
import { classifyCharacter } from 'micromark-util-classify-character'

/** A rule of the parser's grammar. */
export type Construct = typeof attention
type Character = Parameters<typeof classifyCharacter>[0]

const ASTERISK = 42
const WHITESPACE = 1
const CJK =
  /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}\u3001-\u303f\uff01-\uffee]/u

/**
 * Emphasis that works in text without spaces: by the letter of the standard, "**注意：**内容" keeps its
 * asterisks, because a mark between punctuation and a letter opens nothing and closes nothing.
 */
const attentionWithoutSpaces: Construct = {
  ...attention,
  tokenize(effects, ok) {
    const { previous } = this
    let length = 0
    return code => {
      effects.enter('attentionSequence')
      return inside(code)
    }

    function inside(code: Character): ReturnType<typeof ok> {
      if (code === ASTERISK) {
        effects.consume(code)
        length += 1
        return inside
      }
      Object.assign(effects.exit('attentionSequence'), sidesOfAsterisks(previous, code, length))
      return ok(code)
    }
  },
}

const FACTOR_END = /[\w)\]]/
const CLOSING_MARK = /[.,:;!?%)\]]/

/**
 * Asterisks are arithmetic, too ("2*3*4", "a*b*c", "x**2 + y**2"), and end bold words where a space is missing:
 * "**Note:**text".
 */
function sidesOfAsterisks(previous: Character, next: Character, length: number) {
  const sides = sidesOf(kindOf(previous), kindOf(next))
  const [left, right] = [characterOf(previous), characterOf(next)]
  if (/\w/.test(left) && /\d/.test(right)) return { _open: length > 1 && !/\d/.test(left), _close: false }
  if (kindOf(next) !== 'letter') return sides
  return length === 1
    ? { ...sides, _open: !FACTOR_END.test(left) }
    : { ...sides, _close: sides._close || CLOSING_MARK.test(left) }
}

/** The same for "~~原价（含税）~~现价", whose tildes the given rule finds. */
export const strikeWithoutSpaces = (strike: Construct): Construct => ({
  ...strike,
  tokenize(effects, ok, nok) {
    const before = kindOf(this.previous)
    const { events } = this
    const end = (code: Character) => {
      Object.assign(events.at(-1)?.[1] ?? {}, sidesOf(before, kindOf(code)))
      return ok(code)
    }
    return strike.tokenize.call(this, effects, end, nok)
  },
})

/** What a mark between two characters can do. */
const sidesOf = (before: Kind, after: Kind) => ({
  _open: after === 'letter' || after === 'cjk' || (after === 'mark' && before !== 'letter'),
  _close: before === 'letter' || before === 'cjk' || (before === 'mark' && after !== 'letter'),
})

const characterOf = (code: Character): string => (code === null ? '' : String.fromCharCode(code))

type Kind = 'space' | 'cjk' | 'mark' | 'letter'

function kindOf(code: Character): Kind {
  const kind = classifyCharacter(code)
  if (kind === WHITESPACE) return 'space'
  if (CJK.test(characterOf(code))) return 'cjk'
  return kind ? 'mark' : 'letter'
}

export const emphasisWithoutSpaces = { text: { [ASTERISK]: attentionWithoutSpaces } }
