import { useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useSignOut } from '../data/useSignOut'
import { Button } from '../ui/buttons'
import { ConfirmDialog } from '../ui/modal/ConfirmDialog'

export function SignOutButton() {
  const { t } = useI18n()
  const { signOut, isSigningOut } = useSignOut()
  const [isAsking, setIsAsking] = useState(false)
  const confirm = () => {
    setIsAsking(false)
    signOut()
  }

  return (
    <>
      <Button variant="text" small onClick={() => setIsAsking(true)}>
        {t('退出')}
      </Button>
      <ConfirmDialog
        open={isAsking || isSigningOut}
        title={t('退出登录？')}
        message={t('退出后本设备需要重新登录才能继续使用；不会影响你的余额与历史会话。')}
        confirmText="退出登录"
        pending={isSigningOut}
        onConfirm={confirm}
        onCancel={() => setIsAsking(false)}
      />
    </>
  )
}
