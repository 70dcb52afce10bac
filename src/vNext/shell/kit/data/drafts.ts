import { useEffect, useState } from 'react'
import { useSession } from '../../../core/contexts'
import { isRecord } from '../../../core/isRecord'
import { acceptsLocalData } from '../../../core/storage/caches'
import { unfinishedDraftPrefix } from '../../../core/storage/keys'
import { unfinishedStorage } from '../../../core/storage/safe'
import type { HeldKeys } from './actionKeys'
import { useLatest } from './useLatest'

export type FormPart = Readonly<Record<string, unknown>>

/** What a form held when its page went away under it: the fields that were written, and no others. */
export interface Draft {
  /** As the record was when they were written. */
  readonly before: FormPart
  readonly mine: FormPart
  readonly sent?: {
    /** Words that may have arrived although no answer came. */
    readonly mine?: FormPart | undefined
    readonly keys: HeldKeys
  }
}

/** Where a draft lies: whose it is, what is written, and the record that it changes. */
export interface DraftPlace {
  readonly userId: string
  readonly name: string
  /** Null for something new. */
  readonly id: string | null
}

const keyOf = ({ userId, name, id }: DraftPlace): string =>
  `${unfinishedDraftPrefix(userId)}${name}.${id === null ? 'new' : `=${id}`}`

export function readDraft(place: DraftPlace): Draft | null {
  const stored = unfinishedStorage.getJson(keyOf(place))
  if (!isRecord(stored) || !isRecord(stored.before) || !isRecord(stored.mine)) return null
  const { before, mine, sent } = stored
  if (!isRecord(sent) || !isRecord(sent.keys)) return { before, mine }
  const lost = isRecord(sent.mine) ? sent.mine : undefined
  return { before, mine, sent: { mine: lost, keys: sent.keys as HeldKeys } }
}

/** Null removes it. */
export function writeDraft(place: DraftPlace, draft: Draft | null): void {
  if (!draft) unfinishedStorage.remove(keyOf(place))
  else if (acceptsLocalData(place.userId)) unfinishedStorage.setJson(keyOf(place), draft)
}

/**
 * Opens the editor again whose page went away under it: once the records are there, with the one that was changed,
 * or null where something new was written. A draft of a record that is not among them waits.
 */
export function useUnfinished<Item>(
  name: string,
  items: readonly Item[] | undefined,
  idOf: (item: Item) => string,
  open: (item: Item | null) => void,
  /** These are all: what is missing was deleted, and nobody can finish it. */
  isWhole = false,
): void {
  const userId = useSession().user?.id
  const latest = useLatest({ idOf, open })
  // As the page found them: an editor opened since then is no business of this.
  const [waiting, setWaiting] = useState(() => draftKeys(userId, name))
  useEffect(() => {
    if (!items || !userId || waiting.length === 0) return
    const { idOf, open } = latest.current
    const drafted = new Map(
      [...items, null].map(item => [keyOf({ userId, name, id: item && idOf(item) }), item]),
    )
    const found = waiting.filter(key => drafted.has(key))
    if (isWhole) for (const key of waiting) if (!found.includes(key)) unfinishedStorage.remove(key)
    if (found[0] === undefined) return
    setWaiting([])
    open(drafted.get(found[0]) ?? null)
  }, [items, userId, name, waiting, latest, isWhole])
}

/** Whether the page went away while something of this name was being written. */
export const hasDraft = (userId: string | undefined, name: string): boolean =>
  draftKeys(userId, name).length > 0

function draftKeys(userId: string | undefined, name: string): readonly string[] {
  if (userId === undefined) return []
  const prefix = `${unfinishedDraftPrefix(userId)}${name}.`
  return unfinishedStorage.keys().filter(key => key.startsWith(prefix))
}
