import { ShieldAlert } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { useSession } from '../../core/contexts'
import type { ApiError } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { IS_DEMO } from '../../core/settings'
import { Chip, Loaded } from '../../shell/kit/ui'
// Toolbars stand on most pages, with or without a table below them.
import '../../shell/kit/ui/table.css'
import './frame.css'
import '../styles/forms.css'
import '../styles/notes.css'
import '../styles/tables.css'

interface AdminPageProps {
  /** Shown as it is: mostly the label of the navigation. */
  readonly title: string
  /** The buttons of the page, beside its title. */
  readonly actions?: ReactNode
  readonly children: ReactNode
}

/** What stands in the console: the title of the page, and what it holds as a stack. */
export function AdminPage({ title, actions, children }: AdminPageProps) {
  return (
    <>
      <AdminHeader title={title}>{actions}</AdminHeader>
      {children}
    </>
  )
}

export function AdminHeader({ title, children }: { readonly title: string; readonly children?: ReactNode }) {
  const { t } = useI18n()
  return (
    <header className="qc-admin-head">
      <h1>{title}</h1>
      {IS_DEMO && <Chip tone="warn">{t('演示数据')}</Chip>}
      <i className="qc-spacer" />
      {children}
      <AdminRoleBadge />
    </header>
  )
}

function AdminRoleBadge() {
  const { t } = useI18n()
  const isOperator = useSession().user?.role === 'operator'
  return (
    <span className="qc-role">
      <span className="qc-avatar is-gold" aria-hidden="true">
        {t(isOperator ? 'aop.avatarOperator' : 'aop.avatarAdmin')}
      </span>
      {t(isOperator ? '协管员' : '管理员')}
    </span>
  )
}

/** The backend has refused: it decides who may see what, this side only guides. */
export function AdminNoAccess({ error }: { readonly error: ApiError }) {
  const { t } = useI18n()
  return (
    <div className="qc-state-block is-danger is-page" role="alert">
      <ShieldAlert size={24} className="qc-icon" />
      <h3>{t('无权访问管理后台')}</h3>
      <p>
        {error.message}
        {t('（权限由服务端校验，前端仅作提示）')}
      </p>
    </div>
  )
}

/** For `PagedTable` and others that show a refusal in their place. */
export const showNoAccess = (error: ApiError): ReactNode => <AdminNoAccess error={error} />

/** `Loaded` as every admin page uses it. */
export function AdminLoaded<T>(props: Omit<ComponentProps<typeof Loaded<T>>, 'refused'>) {
  return <Loaded<T> noticeAlign="flush" {...props} refused={showNoAccess} />
}
