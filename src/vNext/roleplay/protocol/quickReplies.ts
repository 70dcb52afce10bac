import { stripStateBoard } from './stripStateBoard'

export const QUICK_REPLY_MAX = 3

const PHRASE = /[「『“‘"'][*_~]*([^\s「」『』“”‘"'，。；：、！？*_~]{1,8})[*_~]*[」』”’"']/u.source
const SAY_CUE = /(?:^[ \t]*|[*_~就请先再只要需得]|可以|直接|随时)说/.source
const VERB_CUE =
  /(?:^|[\s，。；：、！？（）()【】[\]—\-*_~>就请可以或再接直时需要])(?:输入|回复|发送|键入|选择|点击|点)/
    .source

const JOINT = /\s*(?:或者|[或、/／])\s*/.source

/** "Say 「…」 or 「…」": a cue, then one or more quoted phrases. */
const QUICK_REPLY_PATTERN = new RegExp(
  `(?:${SAY_CUE}|${VERB_CUE})\\s*(${PHRASE}(?:${JOINT}${PHRASE})*)`,
  'gmu',
)
const PHRASE_PATTERN = new RegExp(PHRASE, 'gu')
const PARTICLE_END_PATTERN = /[吧呢啊呀哦嘛啦咯呗]$/
const DIGITS_PATTERN = /^\d+$/

/** Up to three short phrases that the reply invites the user to say. */
export function extractQuickReplies(reply: string): string[] {
  const phrases = new Set<string>()
  for (const [, invitation = ''] of stripStateBoard(reply).matchAll(QUICK_REPLY_PATTERN)) {
    for (const [, quoted = ''] of invitation.matchAll(PHRASE_PATTERN)) {
      const phrase = quoted.replaceAll('`', '')
      if (!phrase || PARTICLE_END_PATTERN.test(phrase) || DIGITS_PATTERN.test(phrase)) continue
      phrases.add(phrase)
      if (phrases.size === QUICK_REPLY_MAX) return [...phrases]
    }
  }
  return [...phrases]
}
