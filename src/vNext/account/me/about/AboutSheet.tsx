import { ScrollText } from 'lucide-react'
import { isNativeApp } from '../../../core/device/platform'
import { APP_BUILD } from '../../../core/diagnostics/log'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BUILD_SETTINGS } from '../../../core/settings'
import { AppLogo, RowButton, Rows, Sheet } from '../../../shell/kit/ui'
import { UpdateCheck } from './UpdateCheck'
import './about.css'

interface AboutSheetProps {
  readonly open: boolean
  readonly onClose: () => void
  readonly onOpenChangelog: () => void
}

export function AboutSheet({ open, onClose, onOpenChangelog }: AboutSheetProps) {
  const { t } = useI18n()
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('关于栖川')}
      footnote={t('遇到问题可在「反馈与建议」告诉我们')}
    >
      <div className="qc-about">
        <AppLogo size={56} />
        <h3>{t('栖川')}</h3>
        <p className="qc-hint">{t('版本 v{v}', { v: APP_BUILD.name })}</p>
        <PublicPages />
        <p className="qc-hint">
          {t(
            '未成年人保护：栖川面向成年人用户，未成年人请在监护人陪同下使用；平台不向未成年人提供充值服务，误充值可经「反馈与建议」联系处理。',
          )}
        </p>
        {isNativeApp() && <UpdateCheck onInstalled={onClose} />}
      </div>
      <Rows>
        <RowButton icon={<ScrollText size={19} className="qc-icon" />} onClick={onOpenChangelog}>
          {t('版本更新记录')}
        </RowButton>
      </Rows>
    </Sheet>
  )
}

/** Nothing where a build names no public web site. */
function PublicPages() {
  const { t } = useI18n()
  const { publicHost } = BUILD_SETTINGS
  if (!publicHost) return null
  const page = (path: string, name: string) => (
    <a className="qc-link" href={`${publicHost}${path}`} target="_blank" rel="noopener">
      {name}
    </a>
  )
  return (
    <div className="qc-about-pages">
      {page('', publicHost.replace(/^https?:\/\//, ''))}
      <p>
        {page('/terms.html', t('用户协议'))} · {page('/privacy.html', t('隐私政策'))}
      </p>
    </div>
  )
}
