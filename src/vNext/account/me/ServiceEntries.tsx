import {
  Activity,
  Bell,
  Bookmark,
  CalendarCheck,
  Info,
  Map as MapIcon,
  MessageCircleQuestionMark,
  MessageSquareText,
  ShieldCheck,
} from 'lucide-react'
import { useState } from 'react'
import { useSession } from '../../core/contexts'
import { APP_BUILD } from '../../core/diagnostics/log'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { isTipsMuted, requestOnboardingReplay, setTipsMuted } from '../../shell/kit/guides/marks'
import { useInboxUnreadTotal } from '../../shell/kit/inbox'
import { navigateTo, routeHref } from '../../shell/kit/routing/route'
import { RowButton, RowLink, Rows, SpotlightDot, TermHint } from '../../shell/kit/ui'
import type { MeSheet } from './MeSheets'
import { TeenModeRow } from './TeenModeRow'

const FROM_HERE = { from: 'me' }

export function ServiceEntries({ onShow }: { readonly onShow: (sheet: MeSheet) => void }) {
  const { t } = useI18n()
  const unread = useInboxUnreadTotal(useSession().user?.id)
  const replayTour = () => {
    requestOnboardingReplay('/me')
    navigateTo('/chat')
  }
  return (
    <section aria-label={t('账号与服务')}>
      <Rows>
        <RowButton
          className="me2-hinted"
          icon={<ShieldCheck size={19} className="qc-icon" />}
          end={<span className="qc-row-end qc-ellipsis">{t('登录设备')}</span>}
          onClick={() => onShow('security')}
        >
          {t('账号与安全')}
        </RowButton>
        <RowButton icon={<Activity size={19} className="qc-icon" />} onClick={() => onShow('status')}>
          {t('服务状态')}
        </RowButton>
        <RowButton
          className="me2-row-guide"
          icon={<MapIcon size={19} className="qc-icon" />}
          onClick={replayTour}
        >
          {t('使用引导')}
        </RowButton>
        <TipsRow />
        <TeenModeRow />
        <RowLink icon={<Bookmark size={19} className="qc-icon" />} href={routeHref('/me/memory', FROM_HERE)}>
          {t('记忆')}
          <SpotlightDot feature="memory" />
          <TermHint
            text={t(
              '栖川会把你说过的稳定信息（称呼、职业、常用语言、偏好）记在这里，以后聊天先看一眼再回答。你随时能改能删。',
            )}
          />
        </RowLink>
        <RowButton icon={<CalendarCheck size={19} className="qc-icon" />} onClick={() => onShow('checkin')}>
          {t('每日签到')}
        </RowButton>
        <RowLink
          icon={<MessageSquareText size={19} className="qc-icon" />}
          href={routeHref('/feedback', FROM_HERE)}
        >
          {t('反馈与建议')}
        </RowLink>
        <RowLink
          icon={<Bell size={19} className="qc-icon" />}
          end={
            unread > 0 && <span className="qc-row-end me2-unread">{t('{n} 条新消息', { n: unread })}</span>
          }
          href={routeHref('/announcements', FROM_HERE)}
        >
          {t('消息中心')}
        </RowLink>
        <RowButton
          icon={<Info size={19} className="qc-icon" />}
          end={`v${APP_BUILD.name}`}
          onClick={() => onShow('about')}
        >
          {t('关于栖川')}
        </RowButton>
      </Rows>
    </section>
  )
}

/** The bubbles that explain a page, and the tips of the first weeks. */
function TipsRow() {
  const { t } = useI18n()
  const userId = useSession().user?.id
  const [isMuted, setIsMuted] = useState(() => userId !== undefined && isTipsMuted(userId))
  const toggle = () => {
    if (userId !== undefined) setTipsMuted(userId, !isMuted)
    setIsMuted(!isMuted)
  }
  return (
    <RowButton
      icon={<MessageCircleQuestionMark size={19} className="qc-icon" />}
      end={t(isMuted ? '已停用' : '开启中')}
      onClick={toggle}
    >
      {t('新手引导气泡')}
    </RowButton>
  )
}
