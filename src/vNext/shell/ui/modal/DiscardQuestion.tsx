import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { ConfirmDialog } from './ConfirmDialog'

interface Discard {
  readonly isAsking: boolean
  /** Closes the surface, or asks first. */
  readonly requestClose: () => void
  readonly stay: () => void
  readonly leave: () => void
}

/** For surfaces that know whether they hold unsaved input. */
export function useDiscardQuestion(open: boolean, dirty: boolean, onClose: () => void): Discard {
  const [isAsking, setIsAsking] = useState(false)
  if (!open && isAsking) setIsAsking(false)
  return {
    isAsking,
    requestClose: () => (dirty ? setIsAsking(true) : onClose()),
    stay: () => setIsAsking(false),
    leave: () => {
      setIsAsking(false)
      onClose()
    },
  }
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
