import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { SideDrawer } from '../../../../shell/kit/ui'
import { UserHistory } from './UserHistory'
import type { HistoryDrawer } from './useHistoryDrawer'

export function UserHistoryDrawer({ history }: { readonly history: HistoryDrawer }) {
  const { t } = useI18n()
  const { place } = history
  return (
    <SideDrawer
      open={history.isOpen}
      onClose={history.close}
      title={t('{name} 的使用记录', { name: place.userLabel })}
    >
      <UserHistory key={history.opening} place={place} onGo={history.go} />
    </SideDrawer>
  )
}
