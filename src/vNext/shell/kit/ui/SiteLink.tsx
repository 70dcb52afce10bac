/*
 * Wraps its children in a link to the public site, opened in a new tab, or in a plain block of the
 * same class.
 */
import type { ReactNode } from 'react'
import { isNativeApp } from '../../../core/device/platform'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BUILD_SETTINGS } from '../../../core/settings'

interface SiteLinkProps {
  readonly className: string
  readonly children: ReactNode
}

/** The product's name, which leads browsers to its public site where there is one. */
export function SiteLink({ className, children }: SiteLinkProps) {
  const { t } = useI18n()
  const { publicHost } = BUILD_SETTINGS
  // Without a configured host there is nowhere to lead, and the native app gets no link either.
  if (!publicHost || isNativeApp()) return <div className={className}>{children}</div>
  return (
    <a
      className={className}
      href={`${publicHost}/`}
      target="_blank"
      rel="noopener"
      title={t('打开栖川官网')}
      aria-label={t('打开栖川官网')}
    >
      {children}
    </a>
  )
}
