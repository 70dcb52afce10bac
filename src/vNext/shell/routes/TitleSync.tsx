import { useEffect } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { pageTitleFor } from '../kit/routing/routeInfo'

export function TitleSync({ path }: { path: string }) {
  const { t } = useI18n()
  useEffect(() => {
    const title = pageTitleFor(path)
    document.title = title === null ? t('栖川') : `${t(title)} · ${t('栖川')}`
  }, [path, t])
  return null
}
