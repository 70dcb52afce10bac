import type { QichuanApi } from '../core/api/QichuanApi'

/** Operations that a test answers, by namespace. */
export type Operations = { readonly [Name in keyof QichuanApi]?: Partial<QichuanApi[Name]> }

/** A copy of a backend whose operations can be replaced at any moment. What it lacks fails when it is called. */
export function replaceableBackend(backend: Operations, operations: Operations = {}) {
  const api = { ...backend } as QichuanApi
  const replace = (replacements: Operations) => {
    for (const [name, own] of Object.entries(replacements)) {
      Object.assign(api, { [name]: { ...backend[name as keyof QichuanApi], ...own } })
    }
  }
  replace(operations)
  return { api, replace }
}
