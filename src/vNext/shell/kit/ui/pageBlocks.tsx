import { LogIn } from 'lucide-react'
import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useLeaveGuard } from '../routing/leaveGuard'
import { signInHref } from '../routing/route'
import { buttonClass } from './buttons'
import { ConfirmDialog } from './modal/ConfirmDialog'
import { Skeleton, StateBlock } from './status'
import './pageBlocks.css'

interface SignInWallProps {
  /** The page's name, translated. */
  readonly what: string
  /** Where the user comes back to after signing in. */
  readonly path: string
}

/** Stands in for a page that only signed-in users may see. */
export function SignInWall({ what, path }: SignInWallProps) {
  const { t } = useI18n()
  return (
    <StateBlock
      page
      icon={<LogIn size={24} className="qc-icon" />}
      title={t('登录后查看{what}', { what })}
      hint={t('{what}对栖川用户开放，登录或注册账号后即可查看。登录完会自动回到这一页。', { what })}
      action={
        <div className="qc-wall-ways">
          <a className={buttonClass({ variant: 'primary' })} href={signInHref('/login', path)}>
            {t('去登录')}
          </a>
          <a className={buttonClass({ variant: 'ghost' })} href={signInHref('/register', path)}>
            {t('注册账号')}
          </a>
        </div>
      }
    />
  )
}

/** Stands in for one block of a page; what went wrong is told once, above all blocks. */
export function BlockLoadError() {
  const { t } = useI18n()
  return <p className="qc-block-error">{t('这块数据没能加载出来')}</p>
}

const SKELETON_ROWS = ['first', 'second', 'third', 'fourth'] as const

export function ListSkeleton() {
  const { t } = useI18n()
  return (
    <div className="qc-list-skeleton" role="status" aria-label={t('加载中')}>
      {SKELETON_ROWS.map(row => (
        <Skeleton key={row} height={36} radius={6} />
      ))}
    </div>
  )
}

interface LeaveGuardProps {
  /** While true, no link, back action or reload leaves the page unasked. */
  readonly held: boolean
  /** It is being sent: there is nothing to give up, and nobody leaves before the answer. */
  readonly isSending?: boolean
  /** Shown as it is, like the message. Without them the question is about words that are not saved. */
  readonly title?: string
  readonly message?: string
  /** A text key. */
  readonly confirmText?: string
  /** The user lets go of it. */
  readonly onLeave?: () => void
}

/** For pages that hold what would be lost by leaving. */
export function LeaveGuard({
  held,
  isSending = false,
  title,
  message,
  confirmText = '放弃',
  onLeave,
}: LeaveGuardProps) {
  const { t } = useI18n()
  const [leave, setLeave] = useState<(() => void) | null>(null)
  useLeaveGuard(held, wanted => !isSending && setLeave(() => wanted))
  // Nothing is left to ask about; the next hold begins without a question.
  if (!held && leave) setLeave(null)
  return (
    <ConfirmDialog
      open={held && leave !== null}
      title={title ?? t('放弃未保存的修改？')}
      message={message ?? t('现在关掉的话，刚写的内容会丢掉。')}
      confirmText={confirmText}
      danger
      onConfirm={() => {
        setLeave(null)
        onLeave?.()
        leave?.()
      }}
      onCancel={() => setLeave(null)}
    />
  )
}
