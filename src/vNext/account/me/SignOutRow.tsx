import { LogOut } from 'lucide-react'
import { useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useSignOut } from '../../shell/data/useSignOut'
import { ConfirmDialog, RowButton } from '../../shell/ui'

export function SignOutRow() {
  const { t } = useI18n()
  const { signOut, isSigningOut } = useSignOut()
  const [isAsking, setIsAsking] = useState(false)
  return (
    <>
      <RowButton danger icon={<LogOut size={19} className="qc-icon" />} onClick={() => setIsAsking(true)}>
        {t('退出登录')}
      </RowButton>
      <ConfirmDialog
        open={isAsking || isSigningOut}
        title={t('退出登录？')}
        message={t('退出后本设备需要重新登录才能继续使用；不会影响你的余额与历史会话。')}
        confirmText="退出登录"
        danger
        pending={isSigningOut}
        onConfirm={() => {
          setIsAsking(false)
          signOut()
        }}
        onCancel={() => setIsAsking(false)}
      />
    </>
  )
}
