import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { useApi, useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { tellBalanceChanged } from '../../../shell/kit/data/balanceNews'
import { useLatest } from '../../../shell/kit/data/useLatest'
import { useReturn } from '../../../shell/kit/data/useReturn'
import { useToast } from '../../../shell/kit/ui'
import { keepOrders, readKeptOrders } from './keptOrders'
import { createOrderDesk, type OrderDesk, type OrderDeskState } from './orderDesk'

/** The orders of this visit to the page; afterwards they stand in the order history. */
export function useOrderDesk(): { readonly desk: OrderDesk; readonly state: OrderDeskState } {
  const api = useApi()
  const { user, store } = useSession()
  const { t } = useI18n()
  const toast = useToast()
  const latest = useLatest({
    ask: (orderNo: string) => api.wallet.rechargeOrder(orderNo),
    onCredited: () => {
      tellBalanceChanged(user?.id)
      toast(t('充值到账，余额已更新'))
    },
  })
  const userId = user?.id ?? ''
  const [desk] = useState(() =>
    createOrderDesk({
      earlier: readKeptOrders(userId),
      ask: orderNo => latest.current.ask(orderNo),
      onCredited: () => latest.current.onCredited(),
    }),
  )
  useEffect(() => desk.open(), [desk])
  useEffect(() => {
    const keep = ({ orders }: OrderDeskState) => keepOrders(userId, orders)
    keep(desk.store.getState())
    const stop = desk.store.subscribe(keep)
    // Whoever leaves the page is done with them, but not whose sign-in has run out. A page that the browser drops
    // never gets here.
    return () => {
      stop()
      if (store.getUser()?.id === userId) keepOrders(userId, [])
    }
  }, [desk, userId, store])
  useReturn(desk.cameBack)
  return { desk, state: useStore(desk.store) }
}
