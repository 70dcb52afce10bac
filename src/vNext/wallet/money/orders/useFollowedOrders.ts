import { useCallback, useEffect, useState } from 'react'
import type { RechargeOrder } from '../../../core/api/types'
import { useApi, useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { serverNow } from '../../../core/serverClock'
import { tellBalanceChanged } from '../../../shell/kit/data/balanceNews'
import { useLatest } from '../../../shell/kit/data/useLatest'
import { useToast } from '../../../shell/kit/ui'
import { createPayStatusPoller, PAY_POLL_INTERVAL_MS, PAY_POLL_MAX_ROUNDS } from '../../recharge/payPolling'

const MINUTES_TO_PAY_MS = PAY_POLL_INTERVAL_MS * PAY_POLL_MAX_ROUNDS

interface FollowedOrders {
  readonly follow: (orderNo: string) => void
  /** Follows those of a list that somebody may be paying just now, in a window opened before. */
  readonly followNew: (orders: readonly RechargeOrder[]) => void
}

/** Asks about orders until their money is there, and says so. */
export function useFollowedOrders(onPaid: () => void): FollowedOrders {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const userId = useSession().user?.id
  const latest = useLatest({
    ask: (orderNo: string) => api.wallet.rechargeOrder(orderNo),
    onPaid: () => {
      toast(t('充值到账，余额已更新'))
      tellBalanceChanged(userId)
      onPaid()
    },
  })
  const [poller] = useState(() =>
    createPayStatusPoller({
      probe: async orderNo => (await latest.current.ask(orderNo)).status === 'paid',
      onPaid: () => latest.current.onPaid(),
    }),
  )
  useEffect(() => {
    poller.resume()
    return poller.suspend
  }, [poller])

  const followNew = useCallback(
    (orders: readonly RechargeOrder[]) => {
      for (const { orderNo, status, createdAt } of orders) {
        const isNew = serverNow() - Date.parse(createdAt) < MINUTES_TO_PAY_MS
        if (status === 'pending' && isNew && !poller.polling().includes(orderNo)) poller.start(orderNo)
      }
    },
    [poller],
  )
  return { follow: poller.start, followNew }
}
