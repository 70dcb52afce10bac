import { useCallback, useMemo } from 'react'
import type { LedgerEntry, Wallet } from '../../../core/api/types'
import { useApi, useSession } from '../../../core/contexts'
import { API_ERROR_CODES, isApiError } from '../../../core/errors'
import { accountDataKey } from '../../../core/storage/keys'
import { digestOf } from '../../../shell/kit/data/actionKeys'
import { tellBalanceChanged, tellBalanceDoubtful } from '../../../shell/kit/data/balanceNews'
import { createSubmissionKey } from '../../../shell/kit/data/submissionKey'
import { rememberRedeemed } from './redeemedCodes'

export interface Redemption {
  readonly transaction: LedgerEntry
  readonly wallet: Wallet
}

/** As the backend knows the code, however it was typed or copied. */
export const normaliseCode = (text: string): string => text.replace(/\s+/g, '').toUpperCase()

/**
 * Redeems a normalised code. Every page asks for the new balance from then on, also when this one is left. A code that
 * was credited without our hearing of it answers the same again under its old key, whichever page sends it.
 */
export function useRedeemCode(): (code: string) => Promise<Redemption> {
  const api = useApi()
  const userId = useSession().user?.id
  const keys = useMemo(
    () => createSubmissionKey(accountDataKey(userId ?? '', 'redemptions'), 'redeem'),
    [userId],
  )
  return useCallback(
    async code => {
      // Nobody is to read from the device what a code was.
      const name = digestOf(code)
      try {
        const redemption = await api.wallet.redeem(code, keys.keyFor(name))
        keys.forget(name)
        if (userId) rememberRedeemed(userId, code)
        tellBalanceChanged(userId)
        return redemption
      } catch (error) {
        // A used code may be the user's own, redeemed in another tab or by an attempt whose answer was lost.
        if (isApiError(error) && error.code === API_ERROR_CODES.RECHARGE_CODE_INVALID) tellBalanceDoubtful()
        throw error
      }
    },
    [api, userId, keys],
  )
}
