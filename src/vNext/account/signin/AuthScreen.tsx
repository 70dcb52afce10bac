import { ChevronLeft } from 'lucide-react'
import { type ComponentProps, type FormEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import type { ApiError } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { BUILD_SETTINGS } from '../../core/settings'
import { nextPathFromHash } from '../../shell/kit/routing/route'
import { AppLogo, Banner, BusyButton, River } from '../../shell/kit/ui'
import { ReplacingLink } from '../../shell/kit/ui/ReplacingLink'
import { SiteLink } from '../../shell/kit/ui/SiteLink'
import './signin.css'

interface AuthScreenProps {
  /** Smaller on the pages behind the sign-in page, which lead back to it. */
  readonly isInner?: boolean
  readonly slogan: string
  readonly notice?: ReactNode
  readonly onSubmit?: () => void
  /** The form is on its way to the backend. */
  readonly isBusy?: boolean
  readonly children: ReactNode
  readonly foot?: ReactNode
}

/** The page that all sign-in forms share: the mark in the river, the form, the ways elsewhere. */
export function AuthScreen({
  isInner,
  slogan,
  notice,
  onSubmit,
  isBusy = false,
  children,
  foot,
}: AuthScreenProps) {
  const { t } = useI18n()
  const form = useRef<HTMLFormElement>(null)
  const [submissions, setSubmissions] = useState(0)
  const submit = (event: FormEvent) => {
    event.preventDefault()
    onSubmit?.()
    setSubmissions(count => count + 1)
  }
  // Its own checks have answered, or the backend. The first field at fault may stand far above the button.
  useEffect(() => {
    if (submissions === 0 || isBusy) return
    form.current?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
  }, [submissions, isBusy])

  return (
    <div className="qc-auth">
      {isInner && (
        <LoginLink className="qc-iconbtn qc-auth-back" aria-label={t('返回登录')} title={t('返回登录')}>
          <ChevronLeft size={22} className="qc-icon" />
        </LoginLink>
      )}
      {notice}
      <AuthBrand isInner={isInner} slogan={slogan} />
      <form ref={form} className="qc-auth-form" onSubmit={submit} noValidate>
        {children}
      </form>
      {foot && <footer className="qc-auth-foot">{foot}</footer>}
    </div>
  )
}

/** Back to the sign-in form, not to another one: whoever has signed in would find the first on the way back. */
export const LoginLink = (link: Omit<ComponentProps<typeof ReplacingLink>, 'to' | 'params' | 'isUp'>) => (
  <ReplacingLink {...link} to="/login" params={{ next: nextPathFromHash(window.location.hash) }} isUp />
)

function AuthBrand({ isInner, slogan }: Pick<AuthScreenProps, 'isInner' | 'slogan'>) {
  const { t } = useI18n()
  // The pages behind the sign-in page say here what they are for.
  const Slogan = isInner ? 'h1' : 'p'
  return (
    <header className="qc-auth-brand">
      <River bare />
      <SiteLink className="qc-auth-mark">
        <AppLogo size={isInner ? 56 : 64} />
        <b>{t('栖川')}</b>
      </SiteLink>
      <Slogan>{slogan}</Slogan>
    </header>
  )
}

/** What went wrong with the whole form, and another try where that may help. */
export function FormFailure({ error }: { error: ApiError | null }) {
  const { t } = useI18n()
  if (!error) return null
  return (
    <Banner
      tone="danger"
      action={
        error.retryable && (
          <button type="submit" className="is-action">
            {t('重试')}
          </button>
        )
      }
    >
      {error.message}
    </Banner>
  )
}

interface SubmitButtonProps {
  readonly label: string
  /** Set while the form cannot be sent: what is going on. */
  readonly busyText: string | null
  readonly disabled?: boolean
}

export function SubmitButton({ label, busyText, disabled }: SubmitButtonProps) {
  return (
    <BusyButton
      type="submit"
      variant="primary"
      block
      className="qc-auth-submit"
      busy={busyText !== null}
      busyText={busyText}
      disabled={disabled}
    >
      {label}
    </BusyButton>
  )
}

export function LegalLinks() {
  const { t } = useI18n()
  const { publicHost } = BUILD_SETTINGS
  const page = (file: string, title: string) =>
    publicHost ? (
      <a className="qc-link" href={`${publicHost}/${file}`} target="_blank" rel="noopener">
        {t(title)}
      </a>
    ) : (
      t(title)
    )
  return (
    <>
      {page('terms.html', '《用户协议》')}
      {t('与')}
      {page('privacy.html', '《隐私政策》')}
    </>
  )
}
