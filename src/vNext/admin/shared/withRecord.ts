/** The list with the record in its old place, or at the end when it is new. */
export function withRecord<T extends { readonly id: string }>(records: readonly T[], record: T): T[] {
  return records.some(({ id }) => id === record.id)
    ? records.map(known => (known.id === record.id ? record : known))
    : [...records, record]
}
