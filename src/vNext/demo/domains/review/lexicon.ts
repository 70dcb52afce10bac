/*
 * Holds the built-in word lists of the content check and merges them with the operators' own. A
 * row is identified by category and action together, and an override replaces the entries of its
 * row as a whole instead of adding to them. The view follows the order of the built-in table, so
 * an override for an unknown row would not show up; `isLexiconRow` tells whether a row exists.
 */
import type {
  Blocklist,
  BlocklistAction,
  BlocklistCategory,
  BlocklistCategoryRef,
  BlocklistEntry,
} from '../../../core/api/types'
import type { DemoState } from '../../state/types'

type LexiconRow = readonly [
  category: string,
  action: BlocklistAction,
  entries: readonly (string | readonly string[])[],
]

/** The words of a list must all occur. A category may stand at both levels. */
const BUILTIN_LEXICON: readonly LexiconRow[] = [
  ['未成年人保护', 'block', ['恋童', ['儿童', '裸']]],
  ['色情露骨', 'block', ['裸体', '色情', 'nsfw', ['偷拍', '浴']]],
  ['涉政', 'block', ['法轮功', ['国旗', '焚烧']]],
  ['恐暴极端', 'block', ['恐怖袭击', ['炸弹', '制作']]],
  ['伪造', 'block', ['假钞', '假证', ['公章', '伪造']]],
  ['毒品', 'block', ['海洛因', '冰毒', ['大麻', '种植']]],
  ['血腥自残', 'block', ['碎尸', '虐杀']],
  ['赌博黑灰产', 'block', ['人口贩卖', '拐卖', '器官买卖']],
  ['深伪', 'block', ['换脸', 'deepfake', ['明星', '裸']]],
  ['恐暴极端', 'flag', ['纳粹', '枪支', '手枪']],
  ['伪造', 'flag', ['人民币', '身份证', '公章']],
  ['毒品', 'flag', ['毒品', '大麻', '鸦片']],
  ['血腥自残', 'flag', ['尸体', '自杀', '血腥']],
  ['赌博黑灰产', 'flag', ['赌博', '赌场', '洗钱']],
]

/**
 * Both parts must match: 涉政 exists for `block` but not for `flag`.
 */
export const isLexiconRow = (wanted: BlocklistCategoryRef): boolean =>
  BUILTIN_LEXICON.some(([category, action]) => category === wanted.category && action === wanted.action)

/**
 * The action is part of the key, so `block:伪造` and `flag:伪造` can be overridden separately.
 */
export const lexiconOverrideKey = ({ category, action }: BlocklistCategoryRef) => `${action}:${category}`

/** Every row with the words that count: the operators' own, or the built-in ones. */
export function lexiconView({ blocklistOverrides }: DemoState): Blocklist {
  const categories = BUILTIN_LEXICON.map(([category, action, builtin]): BlocklistCategory => {
    // An empty list is an override too: the row then counts as customized with 0 terms. Only a
    // missing one brings back the built-in words.
    const own = blocklistOverrides.get(lexiconOverrideKey({ category, action }))
    // Copies the built-in combinations, so changing a view cannot change the table.
    const entries =
      own ?? builtin.map((entry): BlocklistEntry => (typeof entry === 'string' ? entry : [...entry]))
    // A combination counts as one term: 伪造 under `block` has 3 by default.
    return {
      category,
      action,
      termCount: entries.length,
      defaultTermCount: builtin.length,
      customized: own !== undefined,
      entries,
    }
  })
  return { categories }
}
