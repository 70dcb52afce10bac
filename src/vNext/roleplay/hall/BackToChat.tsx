import { ChevronLeft } from 'lucide-react'
import { markReturnToDrawer } from '../../core/flags/handoffs'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { goUp, routeHref } from '../../shell/kit/routing/route'
import { IconButton } from '../../shell/kit/ui'

export function BackToChat() {
  const { t } = useI18n()
  const leave = () => {
    markReturnToDrawer()
    goUp(routeHref('/chat'))
  }
  return (
    <IconButton label={t('返回聊天')} onClick={leave}>
      <ChevronLeft size={22} className="qc-icon" />
    </IconButton>
  )
}
