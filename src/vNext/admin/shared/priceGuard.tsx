import { useState } from 'react'
import type { ErrorCode } from '../../core/api/errorCodes'
import type { ApiError } from '../../core/errors'
import { ConfirmDialog } from '../../shell/kit/ui'

/** The refusals that an administrator may overrule. */
const PRICE_GUARD_CODES: readonly ErrorCode[] = ['PRICE_BELOW_COST', 'PRICE_BELOW_FLOOR']

export const isPriceGuardCode = (code: ErrorCode): boolean => PRICE_GUARD_CODES.includes(code)

interface PriceQuestion {
  /** The backend's own words. */
  readonly message: string
  readonly resend: () => void
}

export interface PriceGuard {
  readonly question: PriceQuestion | null
  /**
   * For `onFail` of an action: true when the refusal became a question. `resend` sends the same input with
   * `allowBelowCost`, which makes it another input with a key of its own.
   */
  readonly asks: (error: ApiError, resend: () => void) => boolean
  readonly dismiss: () => void
}

export function usePriceGuard(): PriceGuard {
  const [question, setQuestion] = useState<PriceQuestion | null>(null)
  return {
    question,
    asks(error, resend) {
      const isGuarded = isPriceGuardCode(error.code)
      setQuestion(isGuarded ? { message: error.message, resend } : null)
      return isGuarded
    },
    dismiss: () => setQuestion(null),
  }
}

interface PriceGuardDialogProps {
  readonly guard: PriceGuard
  readonly title: string
  /** A text key. */
  readonly confirmText: string
  /** The confirmed input is on its way. */
  readonly busy: boolean
}

export function PriceGuardDialog({ guard, title, confirmText, busy }: PriceGuardDialogProps) {
  const { question, dismiss } = guard
  return (
    <ConfirmDialog
      open={question !== null}
      title={title}
      message={question?.message ?? ''}
      confirmText={confirmText}
      danger
      pending={busy}
      onConfirm={() => question?.resend()}
      onCancel={dismiss}
    />
  )
}
