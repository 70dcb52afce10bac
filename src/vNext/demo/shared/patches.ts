/** The record with those fields of the patch that are there; null counts, an absent field changes nothing. */
export function patched<T extends object>(
  record: T,
  patch: { readonly [Field in keyof T]?: T[Field] | undefined },
): T {
  const given = Object.entries(patch).filter(([, value]) => value !== undefined)
  return { ...record, ...Object.fromEntries(given) }
}
