import { useEffect, useRef, useState } from 'react'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useAction } from '../../../../shell/data/useAction'
import { useAsyncResource } from '../../../../shell/data/useAsyncResource'
import { useKept } from '../../../../shell/data/useKept'
import { useLocalChanges } from '../../../../shell/data/useLocalChanges'
import { useToast } from '../../../../shell/ui'
import { indexInQueue, placeAt, QUEUE_START } from './reviewQueue'

/** So soon after a decision the same key is the second half of a double press, and meant the script before. */
const DOUBLE_PRESS_MS = 300

interface Decision {
  readonly verdict: 'approve' | 'reject'
  readonly requestId: string
  /** Trimmed. */
  readonly note: string
}

interface ReviewDeskOptions {
  readonly keep: string
  /** After each decision. */
  readonly onSettled: () => void
  /** A rejection must say why. */
  readonly onNoteMissing: () => void
}

export function useReviewDesk({ keep, onSettled, onNoteMissing }: ReviewDeskOptions) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const read = useAsyncResource(() => admin.roleplayPublishRequests('pending'), [admin], {
    keepDataOnError: true,
  })
  const [queue = [], change] = useLocalChanges(read.data)
  const [place, setPlace] = useKept(`${keep} place`, QUEUE_START)
  const [note, setNote] = useState('')
  const decided = useRef<{ readonly verdict: Decision['verdict']; readonly at: number } | null>(null)
  const index = indexInQueue(queue, place)
  const current = queue[index]

  // What is being read stays, whatever the next answer puts above it.
  useEffect(() => {
    if (current && current.id !== place.requestId) setPlace({ requestId: current.id, index })
  }, [current, place, index, setPlace])

  const settle = useAction({
    send: ({ verdict, requestId, note }: Decision) =>
      verdict === 'approve'
        ? admin.approveRoleplayPublishRequest(requestId, note || undefined)
        : admin.rejectRoleplayPublishRequest(requestId, note),
    onDone: (_, { verdict, requestId }) => {
      toast(t(verdict === 'approve' ? '已通过并上架' : '已驳回'))
      decided.current = { verdict, at: performance.now() }
      setNote('')
      setPlace(QUEUE_START)
      change(known => known.filter(({ id }) => id !== requestId))
      read.reload()
      onSettled()
    },
    onFail: ({ code }) => {
      // Somebody else was faster.
      if (code === 'ROLEPLAY_REQUEST_SETTLED') read.reload()
      return false
    },
  })
  const decide = (verdict: Decision['verdict']) => {
    if (!current || settle.busy) return
    const decision = { verdict, requestId: current.id, note: note.trim() }
    if (verdict === 'approve' || decision.note) settle.run(decision)
    else {
      toast(t('驳回要附理由（用户要能看懂该改哪里）'))
      onNoteMissing()
    }
  }

  const decideByKey = (verdict: Decision['verdict']) => () => {
    const last = decided.current
    const isDoublePress = last?.verdict === verdict && performance.now() - last.at < DOUBLE_PRESS_MS
    if (!isDoublePress) decide(verdict)
  }

  return {
    read,
    queue,
    index,
    current,
    note,
    setNote,
    isBusy: settle.busy,
    approve: () => decide('approve'),
    reject: () => decide('reject'),
    keys: { a: decideByKey('approve'), r: decideByKey('reject') },
    skip: () => setPlace(placeAt(queue, (index + 1) % queue.length)),
  }
}
