import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { Card, Loaded, Skeleton, StateBlock } from '../../shell/kit/ui'
import { BroadcastImage } from './BroadcastImage'
import { Letter } from './Letter'
import { LinkifiedText } from './LinkifiedText'

/** To read again what the pop-up has shown. Only there is it acknowledged. */
export function AnnouncementsTab() {
  const { t } = useI18n()
  const api = useApi()
  const announcements = useAsyncResource(() => api.announcements.list(), [api])
  return (
    <Loaded state={announcements} skeleton={<Skeleton height={180} radius={16} />}>
      {items => (
        <Card flush aria-label={t('历史公告')}>
          {items.length === 0 && (
            <StateBlock title={t('暂无公告')} hint={t('有新公告时会在打开应用时弹窗提醒')} />
          )}
          {items.map(({ id, title, content, imageUrl, createdAt }) => (
            <Letter key={id} title={title || t('acc.announcementFallbackTitle')} sentAt={createdAt}>
              <BroadcastImage kind="announcement" id={id} url={imageUrl} alt={title} />
              <LinkifiedText content={content} />
            </Letter>
          ))}
        </Card>
      )}
    </Loaded>
  )
}
