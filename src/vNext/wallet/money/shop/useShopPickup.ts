import { useEffect, useRef, useState } from 'react'
import { useSession } from '../../../core/contexts'
import { API_ERROR_CODES, type ApiError, isApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { onlyReading } from '../../../shell/kit/data/doubt'
import { useAction } from '../../../shell/kit/data/useAction'
import { useReturn } from '../../../shell/kit/data/useReturn'
import { useToast } from '../../../shell/kit/ui'
import { clearNativePendingOrder } from '../../recharge/codeShop'
import { normaliseCode, useRedeemCode } from '../balance/redeemCode'
import { redeemedCodes } from '../balance/redeemedCodes'
import { checkShopOrder, type ShopPickup } from './shopPickup'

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
  // An answer that was on its way must not bring a dismissed card back.
  const dismissed = useRef<string | null>(null)

  const { run: check, busy: checking } = useAction({
    send: () => onlyReading(checkShopOrder(pickup, () => redeemedCodes(userId))),
    onDone: found => setPickup(found?.tradeNo === dismissed.current ? null : found),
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
      await clearNativePendingOrder()
    },
    onDone: () => {
      setPickup(null)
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
      dismissed.current = pickup?.tradeNo ?? null
      setPickup(null)
      void clearNativePendingOrder()
    },
  }
}

const withoutCard = (shown: ShopPickup | null, redeemed: string): ShopPickup | null =>
  shown?.phase === 'ready' ? { ...shown, cards: shown.cards.filter(card => card !== redeemed) } : shown
