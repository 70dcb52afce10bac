import { useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Banner, Button, Card, ListFoot, Select, Skeleton, StateBlock } from '../../../shell/kit/ui'
import { AdminPage } from '../../frame/AdminPage'
import { ErasureEntry } from './ErasureEntry'
import './erasure.css'
import { ERASURE_FILTERS, ERASURE_STATUS_TEXT } from './erasureRules'
import { useErasureDesk } from './useErasureDesk'

/** Where administrators work through the requests to erase an account. */
export function AdminAccountErasurePage() {
  const { t } = useI18n()
  const { user } = useSession()
  return (
    <AdminPage title={t('账号注销处理')}>
      {user?.role === 'admin' ? (
        <ErasureQueue userId={user.id} />
      ) : (
        <Banner tone="danger">{t('仅管理员可处理注销申请')}</Banner>
      )}
    </AdminPage>
  )
}

function ErasureQueue({ userId }: { readonly userId: string }) {
  const { t } = useI18n()
  const desk = useErasureDesk()
  const { requests, isLoading, isBusy, error } = desk
  return (
    <>
      <Card className="qc-erasures-intro">
        <p>{t('申请由用户验证密码后提交。请先领取、安排日期并处理余额与在途请求，再执行清理。')}</p>
        <div>
          <Select
            caption={t('申请状态')}
            value={desk.status}
            disabled={isBusy}
            options={ERASURE_FILTERS.map(status => ({
              value: status,
              label: t(status ? ERASURE_STATUS_TEXT[status] : '全部'),
            }))}
            onChange={desk.list}
          />
          <Button small disabled={isLoading || isBusy} onClick={desk.refresh}>
            {t('刷新')}
          </Button>
          {isLoading && (
            <span className="qc-muted" role="status">
              {t('正在读取注销申请…')}
            </span>
          )}
        </div>
      </Card>
      {error && (
        <div className="qc-erasures-error">
          <Banner
            tone="danger"
            action={
              desk.isOutdated && (
                <button type="button" className="is-action" disabled={isLoading} onClick={desk.refresh}>
                  {t('刷新')}
                </button>
              )
            }
          >
            {error}
          </Banner>
        </div>
      )}
      {requests.map(request => (
        <ErasureEntry key={request.id} request={request} userId={userId} desk={desk} />
      ))}
      {requests.length === 0 && isLoading && <Skeleton height={96} radius={16} />}
      {requests.length === 0 && !isLoading && !error && (
        <Card>
          <StateBlock title={t('没有匹配的注销申请')} />
        </Card>
      )}
      {desk.nextCursor && !desk.isOutdated && (
        <ListFoot
          list={{
            foot: isLoading ? { phase: 'loading' } : { phase: 'more', isWaiting: isBusy },
            loadMore: desk.loadMore,
          }}
        />
      )}
    </>
  )
}
