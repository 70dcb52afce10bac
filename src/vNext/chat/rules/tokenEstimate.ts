// What a text costs a model, guessed on the device: Chinese, Japanese and Korean characters weigh more.

const WIDE_CHARACTERS =
  /[\u2e80-\u303f\u3040-\u30ff\u31c0-\u31ef\u3200-\u9fff\uac00-\ud7af\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef]/g
const SURROGATE_PAIRS = /[\ud800-\udbff][\udc00-\udfff]/g

const TOKENS_PER_IMAGE = 1100

const countMatches = (text: string, pattern: RegExp): number => text.match(pattern)?.length ?? 0

export function estimateTokens(text: string): number {
  const wide = countMatches(text, WIDE_CHARACTERS)
  const others = text.length - countMatches(text, SURROGATE_PAIRS) - wide
  return Math.ceil(wide / 1.5 + others / 4)
}

export const estimatePromptTokens = (text: string, images: number): number =>
  estimateTokens(text) + TOKENS_PER_IMAGE * Math.max(0, images)

/** For a stored file, of which only the length is known. */
export const estimateFileTokens = (chars: number): number => Math.ceil(chars / 3)

const HEAVY_TOKENS = 80_000
const LONG_TOKENS = 40_000
const NEARLY_FULL = 0.8

export type ContextWarningLevel = 'limit' | 'heavy' | 'long'

export const isNearContextLimit = (tokens: number, window: number): boolean =>
  window > 0 && tokens > NEARLY_FULL * window

export const isHeavyContext = (tokens: number): boolean => tokens > HEAVY_TOKENS

export const isContextWarning = (tokens: number, window: number): boolean =>
  isNearContextLimit(tokens, window) || isHeavyContext(tokens)

export function contextWarningLevel(tokens: number, window: number): ContextWarningLevel | null {
  if (isNearContextLimit(tokens, window)) return 'limit'
  if (isHeavyContext(tokens)) return 'heavy'
  return tokens > LONG_TOKENS ? 'long' : null
}
