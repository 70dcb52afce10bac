import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Banner, CacheStatus, noop, StaleDataNotice } from '../../kit/ui'
import { Tile } from './Tile'

const cached = {
  status: 'ready',
  data: [],
  stale: true,
  refreshing: false,
  refreshError: null,
  reload: noop,
  refresh: noop,
  mutate: noop,
} as const

export function Notices() {
  const { t } = useI18n()
  const failed = {
    status: 'error',
    data: [],
    error: new Error(t('服务暂时不可用，请稍后重试')),
    reload: noop,
  } as const
  return (
    <Tile title="Banner · StaleDataNotice · CacheStatus">
      <Banner>{t('邀请码已从链接自动填入，可直接注册')}</Banner>
      <Banner
        tone="warn"
        action={
          <button type="button" className="is-action">
            {t('新对话')}
          </button>
        }
      >
        {t('退出后本设备需要重新登录才能继续使用；不会影响你的余额与历史会话。')}
      </Banner>
      <Banner tone="danger" action={<a href="#/wallet">{t('充值')}</a>}>
        {t('可用余额不足')}
      </Banner>
      <Banner tone="ok">{t('昵称已更新')}</Banner>
      <StaleDataNotice state={failed} />
      <StaleDataNotice state={failed} align="flush" />
      <CacheStatus state={{ ...cached, refreshing: true }} />
      <CacheStatus state={{ ...cached, refreshError: failed.error }} onRetry={noop} />
    </Tile>
  )
}
