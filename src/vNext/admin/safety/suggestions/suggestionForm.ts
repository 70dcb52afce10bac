import type { SuggestionCategory, SuggestionInput } from '../../../core/api/types'

export const MAX_TEXT = 20
export const MAX_PROMPT = 200

/** A moment as a field for date and time tells it. */
export interface TypedTime {
  readonly value: string
  /** Typed half-way, it has no value yet. */
  readonly isIncomplete: boolean
}

const NO_TIME: TypedTime = { value: '', isIncomplete: false }

export interface SuggestionForm {
  readonly text: string
  readonly prompt: string
  readonly category: SuggestionCategory
  readonly startsAt: TypedTime
  readonly endsAt: TypedTime
}

export const NEW_SUGGESTION: SuggestionForm = {
  text: '',
  prompt: '',
  category: 'chat',
  startsAt: NO_TIME,
  endsAt: NO_TIME,
}

/** In the chat, what stands on the chip can be the question itself; a picture needs to be described. */
export const needsPrompt = (category: SuggestionCategory): boolean =>
  category === 'image' || category === 'video'

function isoTime({ value }: TypedTime): string | null {
  const date = new Date(value)
  return Number.isNaN(date.getTime()) ? null : date.toISOString()
}

export function suggestionInput(form: SuggestionForm): SuggestionInput {
  const prompt = form.prompt.trim()
  const startsAt = isoTime(form.startsAt)
  const endsAt = isoTime(form.endsAt)
  return {
    text: form.text.trim(),
    ...(prompt && { prompt }),
    category: form.category,
    ...(startsAt && { startsAt }),
    ...(endsAt && { endsAt }),
  }
}

export function isSuggestionComplete(form: SuggestionForm): boolean {
  const { text, prompt, category } = suggestionInput(form)
  return text !== '' && (prompt !== undefined || !needsPrompt(category))
}

/** What keeps the chip from being sent, as a text key. */
export function suggestionFault(form: SuggestionForm, now: number): string | null {
  const { text, prompt, category, startsAt, endsAt } = suggestionInput(form)
  if (text === '') return '按钮文案不能为空'
  if (needsPrompt(category) && !prompt) return '文生图/视频类必须填写预填提示词'
  // Left out, it would leave the chip on show for ever.
  if (isUnreadable(form.startsAt) || isUnreadable(form.endsAt)) return '生效时间还没填完整'
  if (startsAt && endsAt && endsAt <= startsAt) return '生效窗口的结束时间必须晚于开始时间'
  if (endsAt && endsAt <= new Date(now).toISOString()) {
    return '生效窗口的结束时间已经过去，请选择将来的时间'
  }
  return null
}

const isUnreadable = (time: TypedTime): boolean =>
  time.isIncomplete || (time.value !== '' && isoTime(time) === null)

/** The form for the next chip: of the same kind, with what was typed while the last one was on its way. */
export function nextSuggestion(form: SuggestionForm, sent: SuggestionInput): SuggestionForm {
  const typed = suggestionInput(form)
  return {
    category: form.category,
    text: typed.text === sent.text ? '' : form.text,
    prompt: typed.prompt === sent.prompt ? '' : form.prompt,
    startsAt: typed.startsAt === sent.startsAt ? NO_TIME : form.startsAt,
    endsAt: typed.endsAt === sent.endsAt ? NO_TIME : form.endsAt,
  }
}
