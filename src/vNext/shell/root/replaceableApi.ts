import type { QichuanApi } from '../../core/api/QichuanApi'

type Replacements = Record<string, Record<string, (...args: never[]) => unknown>>

declare global {
  interface Window {
    /** Set by browser tests before the page starts: answers that no demo scenario gives. */
    qcReplaceOperations?: (api: QichuanApi) => Replacements
  }
}

/** The API with single operations replaced, where a test asked for it. */
export function replaceableApi(api: QichuanApi): QichuanApi {
  const replacements = window.qcReplaceOperations?.(api)
  if (!replacements) return api
  const namespaces = Object.entries(replacements).map(([name, operations]) => [
    name,
    { ...api[name as keyof QichuanApi], ...operations },
  ])
  return { ...api, ...Object.fromEntries(namespaces) }
}
