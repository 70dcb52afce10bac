import { ShieldAlert } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { buttonClass } from '../kit/ui/buttons'
import { ReplacingLink } from '../kit/ui/ReplacingLink'
import '../kit/ui/status.css'

/** Only a signpost: the backend checks the rights of every call. */
export function NotAdminNotice() {
  const { t } = useI18n()
  return (
    <div className="qc-state-block is-danger is-page" role="alert">
      <ShieldAlert size={24} className="qc-icon" />
      <h3>{t('当前账号不是管理员')}</h3>
      <p>{t('管理后台仅对管理员开放（权限由服务端校验，此提示仅为引导）')}</p>
      <ReplacingLink className={buttonClass({ variant: 'ghost' })} to="/chat">
        {t('返回聊天')}
      </ReplacingLink>
    </div>
  )
}
