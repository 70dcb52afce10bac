import { type RefObject, useEffect, useRef, useState } from 'react'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useLeaveGuard } from '../../routing/leaveGuard'
import { ConfirmDialog } from './ConfirmDialog'

interface Discard {
  readonly isAsking: boolean
  /** Closes the surface, or asks first. */
  readonly requestClose: () => void
  readonly stay: () => void
  readonly leave: () => void
}

/** For surfaces that know whether they hold unsaved input: it goes neither with them nor with the page unasked. */
export function useDiscardQuestion(
  open: boolean,
  dirty: boolean,
  onClose: () => void,
  /** It is being sent: nothing can be given up, and leaving waits for the answer. */
  isSending = false,
): Discard {
  const [isAsking, setIsAsking] = useState(false)
  /** Off the page, while the question is about that. */
  const wayOut = useRef<(() => void) | null>(null)
  if (!open && isAsking) setIsAsking(false)

  const holdsInput = open && dirty
  useLeaveGuard(holdsInput, leavePage => {
    wayOut.current = leavePage
    if (!isSending) setIsAsking(true)
  })
  // A form that saves, closes and leads elsewhere in one breath has nothing left to ask about.
  useEffect(() => {
    if (!holdsInput) return
    return () => {
      const leavePage = take(wayOut)
      if (!leavePage) return
      setIsAsking(false)
      leavePage()
    }
  }, [holdsInput])
  // Where it was refused, whoever wanted to leave meanwhile is needed here.
  useEffect(() => (isSending ? () => void take(wayOut) : undefined), [isSending])

  return {
    isAsking,
    requestClose: () => (dirty ? setIsAsking(true) : onClose()),
    stay: () => {
      take(wayOut)
      setIsAsking(false)
    },
    leave: () => {
      const leavePage = take(wayOut)
      setIsAsking(false)
      onClose()
      leavePage?.()
    },
  }
}

function take<T>(ref: RefObject<T | null>): T | null {
  const value = ref.current
  ref.current = null
  return value
}

export function DiscardQuestion({ isAsking, stay, leave }: Discard) {
  const { t } = useI18n()
  return (
    <ConfirmDialog
      open={isAsking}
      title={t('放弃未保存的修改？')}
      message={t('现在关掉的话，刚写的内容会丢掉。')}
      confirmText="放弃"
      danger
      onCancel={stay}
      onConfirm={leave}
    />
  )
}
