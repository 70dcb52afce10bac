/** Whether a record was made between two times, both included; a time left out sets no bound. */
export function madeWithin({ from, to }: { from?: string | undefined; to?: string | undefined }) {
  const [earliest, latest] = [Date.parse(from ?? ''), Date.parse(to ?? '')]
  return ({ createdAt }: { createdAt: string }) => {
    const time = Date.parse(createdAt)
    return !(time < earliest || time > latest)
  }
}

/** Searches texts for a query, whatever the case; without a query everything matches. */
export function textSearch(query: string | undefined) {
  const wanted = query?.trim().toLowerCase() ?? ''
  return (...fields: (string | null | undefined)[]) =>
    wanted === '' || fields.some(field => field?.toLowerCase().includes(wanted))
}

/** A filter that is left out or empty lets every value pass. */
export const isChosen = (filter: string | undefined, value: string) => !filter || filter === value
