import type { ModelAlias } from '../../../core/api/types'

const MAX_ALIAS = 64

/** What speaks against a new alias, as a text key; null for one that may be sent. */
export function aliasFault(alias: string, known: readonly ModelAlias[]): string | null {
  if (alias === '' || alias.length > MAX_ALIAS || /[\p{White_Space}"\\]/u.test(alias)) {
    return '别名需为 1–64 个字符，不含空白、引号（"）与反斜杠'
  }
  return known.some(other => other.alias === alias) ? '这个别名已经加过了' : null
}
