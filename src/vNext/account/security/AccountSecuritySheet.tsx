import { ChevronRight, TriangleAlert } from 'lucide-react'
import { useReducer, useState } from 'react'
import { useApi, useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useCachedResource } from '../../shell/kit/data/useCachedResource'
import { routeHref } from '../../shell/kit/routing/route'
import { Rows, Sheet } from '../../shell/kit/ui'
import { DeviceList } from './DeviceList'
import { EmailRebindPanel } from './EmailRebindPanel'
import { PasswordChangePanel } from './PasswordChangePanel'
import type { PanelProps } from './panelProps'
import '../../shell/kit/ui/banner.css'

interface AccountSecuritySheetProps {
  readonly open: boolean
  readonly onClose: () => void
}

/** Of how many forms something holds. */
const countForms = (count: number, isSo: boolean) => count + (isSo ? 1 : -1)

export function AccountSecuritySheet({ open, onClose }: AccountSecuritySheetProps) {
  const { t } = useI18n()
  const [writtenForms, onWritten] = useReducer(countForms, 0)
  const [sentForms, onSending] = useReducer(countForms, 0)
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('账号与安全')}
      footnote={t('改密后其他登录设备会自动下线')}
      dirty={writtenForms > 0}
      closeDisabled={sentForms > 0}
    >
      <Security onClose={onClose} onWritten={onWritten} onSending={onSending} />
    </Sheet>
  )
}

interface SecurityProps extends Pick<PanelProps, 'onWritten' | 'onSending'> {
  readonly onClose: () => void
}

/** Goes with the sheet, and everything that was typed with it. */
function Security({ onClose, onWritten, onSending }: SecurityProps) {
  const { t } = useI18n()
  const api = useApi()
  const { user } = useSession()
  const devices = useCachedResource('me.sessions', () => api.auth.sessions(), [api])
  const [isChangingPassword, setIsChangingPassword] = useState(false)
  const [isRebinding, setIsRebinding] = useState(false)
  // Accounts with a user name carry it in place of an address.
  const hasNoEmail = Boolean(user?.email) && !user?.email.includes('@')
  return (
    <div className="qc-stack">
      {hasNoEmail && (
        <button type="button" className="qc-banner is-warn" onClick={() => setIsRebinding(true)}>
          <TriangleAlert size={16} className="qc-icon" />
          {t('当前账号未绑定邮箱，忘记密码将无法自助找回，建议尽快绑定')}
        </button>
      )}
      <Rows>
        <PasswordChangePanel
          isOpen={isChangingPassword}
          onToggle={setIsChangingPassword}
          onWritten={onWritten}
          onSending={onSending}
          onChanged={devices.refresh}
        />
        <EmailRebindPanel
          isOpen={isRebinding}
          onToggle={setIsRebinding}
          onWritten={onWritten}
          onSending={onSending}
          onChanged={devices.refresh}
        />
      </Rows>
      <DeviceList devices={devices} />
      <Rows>
        <a className="qc-row" href={routeHref('/me/erasure')} onClick={onClose}>
          <span className="qc-row-text">
            {t('注销账号')}
            <small>{t('验证身份、查看删除范围与处理进度')}</small>
          </span>
          <ChevronRight size={16} className="qc-icon qc-row-go" />
        </a>
      </Rows>
    </div>
  )
}
