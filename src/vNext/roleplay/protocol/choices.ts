import { stripStateBoard } from './stripStateBoard'

/** One of the ways to go on that a reply offers. */
export interface ReplyChoice {
  /** The digit in front of it. */
  readonly value: string
  /** What choosing it puts into the composer. */
  readonly action: string
  /** The action, cut to fit a button. */
  readonly label: string
  readonly text: string
  /** Digit and text. */
  readonly full: string
  /** Invites free input. */
  readonly custom: boolean
}

export const CHOICE_LABEL_MAX = 24
const MAX_CHOICES = 4
const MIN_CHOICES = 2
const MAX_TAIL_LINES = 2

const NUMBERED_LINE_PATTERN = /^\s*(\d)[.、．)）](.*)$/s
const LIST_ITEM_END_PATTERN = /[；;]\s*$/
const RULE_LIST_WORDS_PATTERN =
  /规矩|规则|说明|步骤|流程|格式|注意|要求|须知|指南|玩法|方法|做法|原则|条件|设定/
const CHOICE_WORDS_PATTERN = /选|回复|输入|编号|数字|自定义|行动|自由|或者|也可以|直接说|怎么做|如何|打算/
const FREE_INPUT_CHOICE_PATTERN = /自定义|自行输入|自由(?:输入|行动|发挥)/

/** The 2 to 4 numbered options that end a reply, or none. */
export function parseReplyChoices(reply: string): ReplyChoice[] {
  const text = stripStateBoard(reply)
  if (!isChoiceBlock(text)) return []
  const choices = new Map<string, ReplyChoice>()
  for (const { digit, option } of optionsOf(text.split('\n'))) {
    if (!choices.has(digit)) choices.set(digit, toChoice(digit, option))
    if (choices.size === MAX_CHOICES) break
  }
  return choices.size < MIN_CHOICES ? [] : [...choices.values()]
}

/** Whether the first numbered list of a text is a menu that ends it, and not rules or part of the story. */
export function isChoiceBlock(text: string): boolean {
  const lines = text.split('\n')
  const start = lines.findIndex(isNumbered)
  if (start < 0) return false

  const numbered: string[] = []
  let end = start
  for (let index = start; index < lines.length; index++) {
    const line = lines[index] ?? ''
    if (isNumbered(line)) {
      numbered.push(line)
      end = index
    } else if (!isBlank(line)) break
  }

  const listItems = numbered.filter(line => LIST_ITEM_END_PATTERN.test(line)).length
  if (listItems * 2 >= numbered.length) return false

  const leadIn = lines.slice(Math.max(0, start - 2), start).findLast(line => !isBlank(line))
  if (leadIn && RULE_LIST_WORDS_PATTERN.test(leadIn)) return false

  const tail = lines.slice(end + 1).filter(line => !isBlank(line))
  return tail.length <= MAX_TAIL_LINES && tail.every(line => CHOICE_WORDS_PATTERN.test(line))
}

/** The reply without its options, when nothing but options ends it. */
export function stripChoiceList(reply: string): string {
  const text = stripStateBoard(reply)
  const lines = text.split('\n')
  const start = lines.findIndex(line => optionOf(line) !== null)
  if (start < 0) return text

  const digits: string[] = []
  for (const line of lines.slice(start)) {
    if (isBlank(line)) continue
    const option = optionOf(line)
    if (!option) return text
    digits.push(option.digit)
  }
  const isMenu =
    digits.length >= MIN_CHOICES && digits.length <= MAX_CHOICES && new Set(digits).size === digits.length
  return isMenu ? lines.slice(0, start).join('\n').trimEnd() : text
}

export function stripEmphasis(text: string): string {
  return text
    .replace(/[*`]|__/g, '')
    .replace(/[。．.]\s*$/, '')
    .trim()
}

/** What the option does, without the explanation behind its colon. */
export function choiceAction(option: string): string {
  const colon = option.search(/[：:]/)
  return (colon > 0 && stripEmphasis(option.slice(0, colon))) || stripEmphasis(option)
}

export function shortChoiceLabel(option: string): string {
  const action = [...choiceAction(option)]
  return action.length > CHOICE_LABEL_MAX
    ? `${action.slice(0, CHOICE_LABEL_MAX - 1).join('')}…`
    : action.join('')
}

interface Option {
  readonly digit: string
  readonly option: string
}

function toChoice(digit: string, option: string): ReplyChoice {
  const label = shortChoiceLabel(option)
  const text = stripEmphasis(option)
  return {
    value: digit,
    action: choiceAction(option),
    label,
    text,
    full: `${digit}. ${text}`,
    custom: FREE_INPUT_CHOICE_PATTERN.test(label),
  }
}

const isBlank = (line: string) => line.trim() === ''

function isNumbered(line: string): boolean {
  return Boolean(NUMBERED_LINE_PATTERN.exec(line)?.[2]?.trim())
}

function optionOf(line: string): Option | null {
  const [, digit = '', rest = ''] = NUMBERED_LINE_PATTERN.exec(line) ?? []
  return toOption(digit, rest)
}

function toOption(digit: string, rest: string): Option | null {
  const option = rest.trim()
  // One sign alone ("A") is no way to go on, even when it takes two code units.
  return [...option].length >= 2 ? { digit, option } : null
}

/** Every option of the text; a digit alone on its line takes its words from the next line that has any. */
function* optionsOf(lines: readonly string[]): Generator<Option> {
  for (let index = 0; index < lines.length; index++) {
    const [, digit, rest = ''] = NUMBERED_LINE_PATTERN.exec(lines[index] ?? '') ?? []
    if (!digit) continue
    let last = index
    if (isBlank(rest)) {
      do last++
      while (last < lines.length && isBlank(lines[last] ?? ''))
    }
    const option = toOption(digit, last === index ? rest : (lines[last] ?? ''))
    if (!option) continue
    yield option
    index = last
  }
}
