import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BUILD_SETTINGS } from '../../../core/settings'
import './consoleNav.css'
import { AppGlyph } from './marks'

/** The head of a side column: the product, and which part of it this is. Leads to the public site. */
export function ConsoleBrand({ part }: { readonly part: string }) {
  const { t } = useI18n()
  return (
    <a
      className="qc-console-brand"
      href={`${BUILD_SETTINGS.publicHost}/`}
      target="_blank"
      rel="noopener"
      title={t('打开栖川官网')}
      aria-label={t('打开栖川官网')}
    >
      <AppGlyph size={30} dot="gold" />
      <span>
        <b>{t('栖川')}</b>
        <small>{part}</small>
      </span>
    </a>
  )
}
