/** As many as the backend takes in one call. */
const MAX_IDS = 100

interface SeenRun {
  /** In the order in which they are shown. */
  readonly ids: readonly string[]
  /** What the backend knows already; grows with every answer. */
  readonly seen: Set<string>
  readonly send: (ids: string[]) => Promise<{ readonly unread: number }>
  readonly onAnswer: (unread: number) => void
  /** Asked after every answer: a newer run sends again what this one did not record. */
  readonly isWanted: () => boolean
}

/** Tells the backend what the staff has in front of them, one portion after another. */
export async function markFeedbackSeen({ ids, seen, send, onAnswer, isWanted }: SeenRun): Promise<void> {
  const unseen = ids.filter(id => !seen.has(id))
  for (let start = 0; start < unseen.length; start += MAX_IDS) {
    const portion = unseen.slice(start, start + MAX_IDS)
    const { unread } = await send(portion)
    if (!isWanted()) return
    for (const id of portion) seen.add(id)
    onAnswer(unread)
  }
}
