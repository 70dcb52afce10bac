import type { WebSearchKeyState } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'

const MIN_KEY_LENGTH = 8
const MAX_KEY_LENGTH = 512

/** Saved from this console; only such a key can be deleted here. */
export const isSavedHere = ({ source }: Pick<WebSearchKeyState, 'source'>): boolean => source === 'admin'

/** A text key: whether the active provider has a key, and from where. */
export function webSearchConfigTitle(state: Pick<WebSearchKeyState, 'configured' | 'source'>): string {
  if (!state.configured) return '尚未配置'
  return isSavedHere(state) ? '管理台已配置' : '环境变量已配置'
}

export const suffixText = ({ keySuffix }: Pick<WebSearchKeyState, 'keySuffix'>): string =>
  keySuffix ?? translate('未知')

export function providerKeyStateText(state: WebSearchKeyState): string {
  if (!state.configured) return translate('未配置')
  return translate(isSavedHere(state) ? '已存 Key · 尾号 {suffix}' : '环境变量 · 尾号 {suffix}', {
    suffix: suffixText(state),
  })
}

/** Whether the text, without what stands around it, can be a key. */
export const isApiKey = (text: string): boolean =>
  text.length >= MIN_KEY_LENGTH && text.length <= MAX_KEY_LENGTH && !/\s/.test(text)
