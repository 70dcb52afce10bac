/*
 * Renders the caller's control with a confirmation dialog beside it. The control receives a
 * function that opens the question; confirming starts signOut, and from then on isSigningOut keeps
 * the dialog open and pending.
 */
import { type ReactNode, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useSignOut } from '../data/useSignOut'
import { ConfirmDialog } from './modal/ConfirmDialog'

/** Signs out once the user has confirmed it. The control is given what opens the question. */
export function SignOut({ children }: { readonly children: (ask: () => void) => ReactNode }) {
  const { t } = useI18n()
  const { signOut, isSigningOut } = useSignOut()
  const [isAsking, setIsAsking] = useState(false)
  const confirm = () => {
    // Now isSigningOut alone holds the dialog open, so it closes by itself if signing out ends
    // while this is still mounted.
    setIsAsking(false)
    signOut()
  }
  return (
    <>
      {children(() => setIsAsking(true))}
      <ConfirmDialog
        open={isAsking || isSigningOut}
        title={t('退出登录？')}
        message={t('退出后本设备需要重新登录才能继续使用；不会影响你的余额与历史会话。')}
        confirmText="退出登录"
        danger
        pending={isSigningOut}
        onConfirm={confirm}
        onCancel={() => setIsAsking(false)}
      />
    </>
  )
}
