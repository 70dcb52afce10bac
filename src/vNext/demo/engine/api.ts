import type { QichuanApi } from '../../core/api/QichuanApi'

/** What one domain answers: any operations of any namespaces. */
export type ApiPart = { readonly [Namespace in keyof QichuanApi]?: Partial<QichuanApi[Namespace]> }

type AllOf<Union> = (Union extends unknown ? (part: Union) => void : never) extends (parts: infer All) => void
  ? All
  : never

/** The domains' parts as one client; its type names every operation that they answer together. */
export function mergeParts<Part extends ApiPart>(parts: readonly Part[]): AllOf<Part> {
  const merged: Record<string, object> = {}
  for (const part of parts) {
    for (const [namespace, operations] of Object.entries(part)) {
      merged[namespace] = { ...merged[namespace], ...operations }
    }
  }
  return merged as AllOf<Part>
}
