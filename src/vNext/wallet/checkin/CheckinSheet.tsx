import { useState } from 'react'
import type { CheckinClaim, CheckinStatus, ModelList } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { purgePageCaches } from '../../core/storage/caches'
import { useAction } from '../../shell/kit/data/useAction'
import { type AsyncResourceState, useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { useNow } from '../../shell/kit/data/useNow'
import { useReturn } from '../../shell/kit/data/useReturn'
import { charsForAmount } from '../../shell/kit/models'
import { BusyButton, ErrorState, Sheet, Skeleton, StateBlock, useToast } from '../../shell/kit/ui'
import { CheckinWeek } from './CheckinWeek'
import './checkin.css'
import { checkinDay, claimNotice, loadCheckinStatus } from './checkinStatus'

interface CheckinSheetProps {
  readonly open: boolean
  readonly onClose: () => void
  /** After today's gift was credited, or turned out to be. */
  readonly onClaimed?: ((claim: CheckinClaim) => void) | undefined
}

/** The last seven days, today's gift and the way to claim it. Each opening begins afresh. */
export function CheckinSheet(props: CheckinSheetProps) {
  const { open } = props
  const [seen, setSeen] = useState({ open: false, openings: 0 })
  if (seen.open !== open) setSeen({ open, openings: seen.openings + Number(open) })
  return seen.openings > 0 && <OpenedCheckin key={seen.openings} {...props} />
}

function OpenedCheckin({ open, onClose, onClaimed }: CheckinSheetProps) {
  const { t } = useI18n()
  const toast = useToast()
  const api = useApi()
  const userId = useSession().user?.id
  const today = useNow(60_000, checkinDay)
  const loaded = useAsyncResource(() => loadCheckinStatus(api), [api, today], { keepDataOnError: true })
  const models = useAsyncResource(() => api.models.list(), [api])
  // A sheet that was left open overnight.
  useReturn(() => {
    if (open) loaded.reload()
  })
  // What a claim answers counts until a newer status has been loaded.
  const [answer, setAnswer] = useState<{ status: CheckinStatus; over: unknown } | null>(null)
  const status = answer && answer.over === loaded.data ? answer.status : loaded.data

  const claim = useAction({
    send: async (_: undefined, key) => {
      const claim = await api.checkin.claim(key)
      // Every page asks for the new balance from then on, also when this one is left.
      if (claim.granted) purgePageCaches(userId)
      return claim
    },
    key: { name: 'checkin-claim', life: 'answer' },
    // The backend refuses a key that another day's claim was sent under.
    targetOf: () => String(today),
    onDone: result => {
      toast(t(claimNotice(result)))
      setAnswer({ status: result, over: loaded.data })
      loaded.reload()
      if (result.granted) onClaimed?.(result)
    },
  })

  return (
    <Sheet
      open={open}
      onClose={onClose}
      closeDisabled={claim.busy}
      title={t('每日签到')}
      footnote={
        status
          ? t('每天来一次，第 7 天按 {x} 倍领取；到账额度可在钱包查看', { x: status.day7Multiplier })
          : t('每天来一次，签到规则与到账额度以服务端为准')
      }
    >
      {status === undefined && loaded.status === 'loading' && <Skeleton height={160} radius={16} />}
      {status === undefined && loaded.status === 'error' && (
        <ErrorState error={loaded.error} onRetry={loaded.reload} />
      )}
      {status === null && <StateBlock title={t('当前版本还没有签到')} hint={t('更新 App 后再来')} />}
      {status && (
        <div className="qc-checkin">
          <p className="qc-muted">
            {t(status.checkedToday ? '今天已签 · 连续 {n} 天' : '今天签到就是连续第 {n} 天', {
              n: status.streak,
            })}
          </p>
          <Gift status={status} models={models} />
          <CheckinWeek status={status} />
          <p className="qc-hint">{t('连续第 7 天送 {x} 倍，然后从头再来', { x: status.day7Multiplier })}</p>
          <BusyButton
            variant="primary"
            block
            busy={claim.busy}
            disabled={status.checkedToday || !status.enabled}
            onClick={() => claim.run(undefined)}
          >
            {t(status.checkedToday ? '今天已签到' : '签到')}
          </BusyButton>
        </div>
      )}
    </Sheet>
  )
}

interface GiftProps {
  readonly status: CheckinStatus
  readonly models: AsyncResourceState<ModelList>
}

/** Today's gift as the amount of text that it pays for. */
function Gift({ status, models }: GiftProps) {
  const { t } = useI18n()
  const { enabled, checkedToday, nextAmountMicrounits } = status
  if (!enabled) return <p className="qc-checkin-gift">{t('签到暂未开放')}</p>
  if (models.status === 'loading') {
    return (
      <p className="qc-checkin-gift">
        <Skeleton width={220} height={22} />
      </p>
    )
  }
  const { items = [], defaultModelId } = models.data ?? {}
  const model = items.find(({ id }) => id === defaultModelId) ?? items[0]
  const wan = charsForAmount(nextAmountMicrounits, model)
  return (
    <p className="qc-checkin-gift">
      {wan === null
        ? t(checkedToday ? '今日赠送已到账' : '今日赠送待领取')
        : t(checkedToday ? '今天送了你约 {wan}' : '今天送你约 {wan}', { wan })}
    </p>
  )
}
