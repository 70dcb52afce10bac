import { useEffect, useRef, useState } from 'react'
import { useSession } from '../../../core/contexts'
import { API_ERROR_CODES, type ApiError, isApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { onlyReading } from '../../../shell/kit/data/doubt'
import { useAction } from '../../../shell/kit/data/useAction'
import { useLatest } from '../../../shell/kit/data/useLatest'
import { useReturn } from '../../../shell/kit/data/useReturn'
import { useToast } from '../../../shell/kit/ui'
import { normaliseCode, useRedeemCode } from '../balance/redeemCode'
import { redeemedCodes } from '../balance/redeemedCodes'
import { checkShopOrder, forgetShopOrder, type ShopPickup } from './shopPickup'

export interface ShopPickupDesk {
  readonly pickup: ShopPickup | null
  readonly checking: boolean
  readonly check: () => void
  readonly redeeming: boolean
  readonly error: ApiError | null
  readonly redeem: () => void
  readonly dismiss: () => void
}

/** Picks up what the user bought in the outside shop, each time the page comes into sight. */
export function useShopPickup(): ShopPickupDesk {
  const { t } = useI18n()
  const toast = useToast()
  const userId = useSession().user?.id ?? ''
  const redeemCode = useRedeemCode()
  const [pickup, setPickup] = useState<ShopPickup | null>(null)
  const onScreen = useLatest(pickup)
  // An answer that was on its way must not bring a closed card back.
  const closed = useRef<string | null>(null)
  const close = ({ tradeNo }: ShopPickup) => {
    closed.current = tradeNo
    // The next order may have taken its place.
    setPickup(shown => (shown?.tradeNo === tradeNo ? null : shown))
  }

  const { run: check, busy: checking } = useAction({
    send: () => onlyReading(checkShopOrder(onScreen, () => redeemedCodes(userId))),
    onDone: found => setPickup(found?.tradeNo === closed.current ? null : found),
  })
  useEffect(() => check(), [check])
  useReturn(check)

  const redemption = useAction({
    send: async (order: ShopPickup & { phase: 'ready' }) => {
      let refusal: ApiError | null = null
      for (const card of order.cards) {
        try {
          await redeemCode(normaliseCode(card))
        } catch (error) {
          // Used on another device, perhaps: the others are still good.
          if (!isApiError(error) || error.code !== API_ERROR_CODES.RECHARGE_CODE_INVALID) throw error
          refusal ??= error
          continue
        }
        setPickup(shown => withoutCard(shown, card))
      }
      if (refusal) throw refusal
      await forgetShopOrder(order)
    },
    onDone: (_, order) => {
      close(order)
      toast(t('兑换成功，余额已到账'))
    },
    inline: true,
    isRepeatable: true,
  })

  return {
    pickup,
    checking,
    check,
    redeeming: redemption.busy,
    error: redemption.error,
    redeem: () => pickup?.phase === 'ready' && redemption.run(pickup),
    dismiss: () => {
      if (!pickup) return
      close(pickup)
      void forgetShopOrder(pickup)
    },
  }
}

const withoutCard = (shown: ShopPickup | null, redeemed: string): ShopPickup | null =>
  shown?.phase === 'ready' ? { ...shown, cards: shown.cards.filter(card => card !== redeemed) } : shown
