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
    const before = kindOf(this.previous)
    return code => {
      effects.enter('attentionSequence')
      return inside(code)
    }

    function inside(code: Character): ReturnType<typeof ok> {
      if (code === ASTERISK) {
        effects.consume(code)
        return inside
      }
      const after = kindOf(code)
      const token = effects.exit('attentionSequence')
      token._open = after === 'letter' || after === 'cjk' || (after === 'mark' && before !== 'letter')
      token._close = before === 'letter' || before === 'cjk' || (before === 'mark' && after !== 'letter')
      return ok(code)
    }
  },
}

function kindOf(code: Character): 'space' | 'cjk' | 'mark' | 'letter' {
  const kind = classifyCharacter(code)
  if (kind === WHITESPACE) return 'space'
  if (code !== null && CJK.test(String.fromCharCode(code))) return 'cjk'
  return kind ? 'mark' : 'letter'
}

export const emphasisWithoutSpaces = { text: { [ASTERISK]: attentionWithoutSpaces } }
