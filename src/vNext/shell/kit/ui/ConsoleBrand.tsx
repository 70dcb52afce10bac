import { useI18n } from '../../../core/i18n/LanguageProvider'
import './consoleNav.css'
import { AppGlyph } from './marks'
import { SiteLink } from './SiteLink'

/** The head of a side column: the product, and which part of it this is. */
export function ConsoleBrand({ part }: { readonly part: string }) {
  const { t } = useI18n()
  return (
    <SiteLink className="qc-console-brand">
      <AppGlyph size={30} dot="gold" />
      <span>
        <b>{t('栖川')}</b>
        <small>{part}</small>
      </span>
    </SiteLink>
  )
}
