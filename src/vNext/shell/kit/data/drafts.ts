import { useEffect, useState } from 'react'
import { useSession } from '../../../core/contexts'
import { isRecord } from '../../../core/isRecord'
import { acceptsLocalData } from '../../../core/storage/caches'
import { unfinishedDraftPrefix } from '../../../core/storage/keys'
import { unfinishedStorage } from '../../../core/storage/safe'
import type { HeldKeys } from './actionKeys'
import type { FormPart, WrittenPart } from './editedForm'
import { useLatest } from './useLatest'

/** What an editor held when its page went away under it: an expired sign-in, a reload. */
export interface Draft extends WrittenPart {
  /** Something new that was sent, and no answer came: sent again, it must be the same. */
  readonly sent?: { readonly mine: FormPart; readonly keys: HeldKeys } | undefined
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
  if (!isRecord(sent) || !isRecord(sent.mine) || !isRecord(sent.keys)) return { before, mine }
  return { before, mine, sent: { mine: sent.mine, keys: sent.keys as HeldKeys } }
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
  // As the page found it: an editor opened since then is no business of this.
  const [key, setKey] = useState(() => (userId ? firstDraft(userId, name) : null))
  useEffect(() => {
    if (!items || !userId || key === null) return
    const { idOf, open } = latest.current
    const item = items.find(item => key === keyOf({ userId, name, id: idOf(item) }))
    const isNew = key === keyOf({ userId, name, id: null })
    if (!item && !isNew && !isWhole) return
    setKey(null)
    if (item || isNew) open(item ?? null)
    else unfinishedStorage.remove(key)
  }, [items, userId, name, key, latest, isWhole])
}

/** Whether the page went away while something of this name was being written. */
export const hasDraft = (userId: string | undefined, name: string): boolean =>
  userId !== undefined && firstDraft(userId, name) !== null

function firstDraft(userId: string, name: string): string | null {
  const prefix = `${unfinishedDraftPrefix(userId)}${name}.`
  return unfinishedStorage.keys().find(key => key.startsWith(prefix)) ?? null
}
