import { type IrregularNames, OPERATIONS } from '../../core/api/operations'
import type { QichuanApi } from '../../core/api/QichuanApi'
import { refusal } from './errors'

/** What one domain answers: any operations of any namespaces. */
export type ApiPart = { readonly [Namespace in keyof QichuanApi]?: Partial<QichuanApi[Namespace]> }

type Operation = (...args: never[]) => unknown
type Operations = Record<string, Record<string, Operation>>

const IRREGULAR: { readonly [Namespace in keyof IrregularNames]: readonly IrregularNames[Namespace][] } = {
  meta: ['appMeta'],
  auth: ['register', 'login', 'refresh', 'resetPassword', 'logout', 'sendCode'],
  chat: ['stream'],
  images: ['contentRequest', 'refreshedContentRequest', 'openContent'],
  models: ['list'],
  roleplay: ['favorite'],
  admin: ['setInviteDisabled', 'upstreamModels', 'roleplayCards'],
}

const namesIn = (namespaces: Readonly<Record<string, readonly string[]>>) =>
  Object.entries(namespaces).flatMap(([namespace, names]) => names.map(name => [namespace, name] as const))

/** Every operation of the interface, as its namespace and name. */
export const OPERATION_NAMES: readonly (readonly [namespace: string, name: string])[] = [
  ...namesIn(Object.fromEntries(Object.entries(OPERATIONS).map(([name, rows]) => [name, Object.keys(rows)]))),
  ...namesIn(IRREGULAR),
]

/** The operations that no domain answers yet. */
export function missingOperations(parts: readonly ApiPart[]): string[] {
  const built: Operations = mergeParts(parts)
  return OPERATION_NAMES.filter(([namespace, name]) => !built[namespace]?.[name]).map(path => path.join('.'))
}

/** The domains' parts as one client; what none of them has is refused with NOT_IMPLEMENTED. */
export function assembleApi(parts: readonly ApiPart[]): QichuanApi {
  const api = mergeParts(parts)
  for (const [namespace, name] of OPERATION_NAMES) {
    api[namespace] = { [name]: notBuilt(`${namespace}.${name}`), ...api[namespace] }
  }
  // Complete by the loop above, which the compiler cannot follow.
  return api as unknown as QichuanApi
}

function mergeParts(parts: readonly ApiPart[]): Operations {
  const merged: Operations = {}
  for (const part of parts) {
    for (const [namespace, operations] of Object.entries(part)) {
      merged[namespace] = { ...merged[namespace], ...operations }
    }
  }
  return merged
}

function notBuilt(operation: string): Operation {
  const failure = () => refusal(501, 'NOT_IMPLEMENTED', `演示环境暂不支持此操作（${operation}）`)
  // Two operations answer at once: a stream, which fails while it is read, and a request's description.
  if (operation === 'chat.stream') {
    return () => ({
      [Symbol.asyncIterator]: () => ({ next: () => Promise.reject(failure()) }),
    })
  }
  if (operation === 'images.contentRequest') {
    return () => {
      throw failure()
    }
  }
  return () => Promise.reject(failure())
}
