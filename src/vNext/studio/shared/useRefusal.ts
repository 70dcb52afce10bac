import { useState } from 'react'
import type { Wallet } from '../../core/api/types'

/**
 * The backend's refusal for want of money, until another balance is known: from then on that one decides. Belongs
 * where the refusal itself is held, so that a form which comes back does not bring it back.
 */
export function useRefusal<Refusal>(
  refusal: Refusal | null,
  wallet: Wallet | null | undefined,
): Refusal | null {
  const available = wallet?.availableMicrounits
  const [refused, setRefused] = useState({ refusal, available })
  if (refused.refusal !== refusal) setRefused({ refusal, available })
  return refused.available === available ? refusal : null
}
