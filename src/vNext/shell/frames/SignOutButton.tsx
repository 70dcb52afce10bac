import { useRef, useState } from 'react'
import { useApi, useSession } from '../../core/contexts'
import { markLogoutIntent } from '../../core/flags/sessionMarks'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { wipeUserLocalData } from '../../core/storage/wipe'
import { leavePage } from '../routing/leaveGuard'
import { Button } from '../ui/buttons'
import { ConfirmDialog } from '../ui/modal/ConfirmDialog'

export function SignOutButton() {
  const { t } = useI18n()
  const api = useApi()
  const userId = useSession().user?.id
  const [phase, setPhase] = useState<'idle' | 'asking' | 'leaving'>('idle')
  const isLeaving = useRef(false)

  // The session ends in the middle of this and takes the button with it; the rest must run all the same.
  const signOut = async () => {
    if (isLeaving.current) return
    isLeaving.current = true
    setPhase('leaving')
    markLogoutIntent()
    await api.auth.logout().catch(() => {
      // Signed out on this device in any case.
    })
    wipeUserLocalData(userId)
    isLeaving.current = false
    setPhase('idle')
  }

  return (
    <>
      <Button variant="text" small onClick={() => setPhase('asking')}>
        {t('退出')}
      </Button>
      <ConfirmDialog
        open={phase !== 'idle'}
        title={t('退出登录？')}
        message={t('退出后本设备需要重新登录才能继续使用；不会影响你的余额与历史会话。')}
        confirmText="退出登录"
        pending={phase === 'leaving'}
        onConfirm={() => leavePage(() => void signOut())}
        onCancel={() => setPhase('idle')}
      />
    </>
  )
}
