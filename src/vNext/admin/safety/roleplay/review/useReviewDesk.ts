import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { PublishRequest } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useAction } from '../../../../shell/kit/data/useAction'
import { useAsyncResource } from '../../../../shell/kit/data/useAsyncResource'
import { useKept } from '../../../../shell/kit/data/useKept'
import { useLocalChanges } from '../../../../shell/kit/data/useLocalChanges'
import { useToast } from '../../../../shell/kit/ui'
import { useUnsent } from '../../../shared/useUnsent'
import { indexInQueue, placeAt, placeToReadOn, QUEUE_START, withHeld } from './reviewQueue'

/** Nobody has read a script so soon after it came: the press was meant for the one before. */
const TOO_SOON_MS = 400

interface Decision {
  readonly verdict: 'approve' | 'reject'
  readonly requestId: string
  /** Trimmed. */
  readonly note: string
}

/** By request: what was written for one author must never reach another. */
const NO_NOTES: { readonly notes: Readonly<Record<string, string>> } = { notes: {} }

interface ReviewDeskOptions {
  readonly keep: string
  /** After each decision, be it somebody else's. */
  readonly onSettled: () => void
  /** A rejection must say why. */
  readonly onNoteMissing: (requestId: string) => void
  /** Another script has taken the place of the one that was read. */
  readonly onNext: () => void
}

export function useReviewDesk({ keep, onSettled, onNoteMissing, onNext }: ReviewDeskOptions) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const read = useAsyncResource(() => admin.roleplayPublishRequests('pending'), [admin], {
    keepDataOnError: true,
  })
  const [waiting = [], change] = useLocalChanges(read.data)
  /** Stays in sight until its decision has an answer: whoever presses again means this script, and no unread one. */
  const [decided, setDecided] = useState<PublishRequest | null>(null)
  const {
    form: { notes },
    change: changeNotes,
  } = useUnsent('roleplay-review', NO_NOTES)
  const write = (requestId: string, note: string) =>
    changeNotes(({ notes }) => ({ notes: { ...notes, [requestId]: note } }))
  // After an expired sign-in the desk opens at a script whose note was being written.
  const [place, setPlace] = useKept(`${keep} place`, () => ({
    ...QUEUE_START,
    requestId: Object.keys(notes).find(id => notes[id]) ?? '',
  }))
  const [skipped, setSkipped] = useKept<readonly string[]>(`${keep} skipped`, [])
  const queue = withHeld(waiting, decided, place.index)
  const index = indexInQueue(queue, place)
  const current = queue[index]
  const currentId = current?.id ?? ''
  const note = notes[currentId] ?? ''
  const cameAt = useOtherScript(currentId, onNext)

  // What is being read stays, whatever the next answer puts above it.
  useEffect(() => {
    const isElsewhere = currentId !== place.requestId || index !== place.index
    if (currentId && isElsewhere) setPlace({ requestId: currentId, index })
  }, [currentId, place, index, setPlace])

  const leaveDesk = (requestId: string) => {
    write(requestId, '')
    const others = queue.filter(({ id }) => id !== requestId)
    change(() => others)
    setDecided(null)
    setPlace(placeToReadOn(others, skipped))
    read.reload()
    onSettled()
  }
  const settle = useAction({
    send: ({ verdict, requestId, note }: Decision) =>
      verdict === 'approve'
        ? admin.approveRoleplayPublishRequest(requestId, note || undefined)
        : admin.rejectRoleplayPublishRequest(requestId, note),
    onDone: (_, { verdict, requestId }) => {
      toast(t(verdict === 'approve' ? '已通过并上架' : '已驳回'))
      leaveDesk(requestId)
    },
    onFail: ({ code, status }, { requestId }) => {
      // Somebody else was faster, or its author took it away.
      if (code === 'ROLEPLAY_REQUEST_SETTLED' || status === 404) leaveDesk(requestId)
      return false
    },
    isRepeatable: true,
  })
  const decide = (verdict: Decision['verdict']) => {
    if (!current || settle.busy || performance.now() - cameAt.current < TOO_SOON_MS) return
    const decision = { verdict, requestId: currentId, note: note.trim() }
    if (verdict === 'approve' || decision.note) {
      setDecided(current)
      settle.run(decision)
    } else {
      toast(t('驳回要附理由（用户要能看懂该改哪里）'))
      onNoteMissing(currentId)
    }
  }

  return {
    read,
    queue,
    index,
    current,
    note,
    setNote: (text: string) => write(currentId, text),
    isBusy: settle.busy,
    refresh() {
      setDecided(null)
      read.reload()
    },
    approve: () => decide('approve'),
    reject: () => decide('reject'),
    skip() {
      setSkipped(skipped => [...skipped.filter(id => id !== currentId), currentId])
      setPlace(placeAt(queue, (index + 1) % queue.length))
      setDecided(null)
    },
  }
}

/** When the script in sight took the place of another; the first one was always there. */
function useOtherScript(requestId: string, onNext: () => void) {
  const cameAt = useRef(Number.NEGATIVE_INFINITY)
  const shown = useRef(requestId)
  const tell = useEffectEvent(onNext)
  useEffect(() => {
    const isNext = shown.current !== '' && requestId !== '' && shown.current !== requestId
    shown.current = requestId
    if (!isNext) return
    cameAt.current = performance.now()
    tell()
  }, [requestId])
  return cameAt
}
