/** Tried in this order, since a name may hold several of them. */
const VENDORS = [
  [/deepseek/, '深度求索'],
  [/kimi|moonshot/, '月之暗面'],
  [/claude/, 'Anthropic'],
  [/gemini/, 'Google'],
  [/grok/, 'xAI'],
  [/qwen|qwq/, '阿里云'],
  [/glm/, '智谱'],
  [/doubao/, '字节'],
  [/gpt|^o\d/, 'GPT'],
] as const satisfies (readonly [RegExp, string])[]

/** Who makes a model, guessed from its id or name; empty where nothing tells. */
export function modelVendorName(name: string): string {
  const lower = name.toLowerCase()
  return VENDORS.find(([pattern]) => pattern.test(lower))?.[1] ?? ''
}
