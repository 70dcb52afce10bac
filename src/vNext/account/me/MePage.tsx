import { LogOut, Palette, Pencil, Shield } from 'lucide-react'
import { useState } from 'react'
import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { routeHref } from '../../shell/kit/routing/route'
import { useAppearance } from '../../shell/kit/theme/appearance'
import {
  Avatar,
  buttonClass,
  IconButton,
  PageHeader,
  RowButton,
  Rows,
  Screen,
  SignOut,
} from '../../shell/kit/ui'
import { LazyPart, lazyPart } from '../../shell/kit/ui/LazyPart'
import { LazyPartOffline } from '../../shell/kit/ui/LazyPartOffline'
import { BalanceHero } from './BalanceHero'
import { CommonEntries } from './CommonEntries'
import type { MeSheet } from './MeSheets'
import { ServiceEntries } from './ServiceEntries'
import { useProfile } from './useProfile'
import './me.css'

const MeSheets = lazyPart(() => import('./MeSheets'), 'MeSheets')

/** The user's own corner: who they are, what they have left, and the door to every setting. */
export function MePage() {
  const { t } = useI18n()
  const profile = useProfile()
  const [sheet, setSheet] = useState<MeSheet | null>(null)
  return (
    <Screen
      header={<PageHeader title={t('我的')} back="/chat" backLabel="返回聊天" />}
      pageClassName="qc-me2"
      split
      keep="page"
      footer={
        <LazyPart
          source={MeSheets}
          ahead={sheet === null}
          offline={retry => <LazyPartOffline onRetry={retry} />}
          shown={sheet}
          onShow={setSheet}
          onCheckedIn={profile.refresh}
        />
      }
    >
      <div className="qc-stack">
        <Identity onRename={() => setSheet('nickname')} />
        <BalanceHero profile={profile} />
        <section aria-label={t('外观')}>
          <Rows>
            <RowButton
              className="me2-hinted"
              icon={<Palette size={19} className="qc-icon" />}
              end={
                <span className="qc-row-end qc-ellipsis">{t('主题 · 排布 · 字号 · 聊天模式 · 头像')}</span>
              }
              onClick={() => setSheet('appearance')}
            >
              {t('外观设置')}
            </RowButton>
          </Rows>
        </section>
        <CommonEntries onShow={setSheet} />
      </div>
      <div className="qc-stack">
        <ServiceEntries onShow={setSheet} />
        <Rows>
          <SignOut>
            {ask => (
              <RowButton danger icon={<LogOut size={19} className="qc-icon" />} onClick={ask}>
                {t('退出登录')}
              </RowButton>
            )}
          </SignOut>
        </Rows>
      </div>
    </Screen>
  )
}

function Identity({ onRename }: { readonly onRename: () => void }) {
  const { t } = useI18n()
  const { user } = useSession()
  const { userAvatar } = useAppearance()
  if (!user) return null
  const isStaff = user.role === 'admin' || user.role === 'operator'
  return (
    <section className="me2-id" aria-label={t('账户信息')}>
      <Avatar avatar={userAvatar} size={52} fallback={user.displayName} />
      <div>
        <h2>
          <span className="qc-ellipsis">{user.displayName}</span>
          <IconButton small label={t('修改昵称')} onClick={onRename}>
            <Pencil size={15} className="qc-icon" />
          </IconButton>
        </h2>
        <p className="qc-ellipsis">{user.memberNo ? `ID ${user.memberNo} · ${user.email}` : user.email}</p>
      </div>
      {isStaff && (
        <a
          className={buttonClass({ variant: 'ghost', small: true })}
          href={routeHref('/admin', { from: 'me' })}
        >
          <Shield size={15} className="qc-icon" />
          {t('管理后台')}
        </a>
      )}
    </section>
  )
}
