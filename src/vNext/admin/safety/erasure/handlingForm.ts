import type { ErasureRequest } from '../../../core/api/types'
import { proposedDueTime, toLocalDateTimeInput } from './erasureRules'
import type { ErasureDesk } from './useErasureDesk'

/** In drafts. */
export const HANDLING_FORM = 'account-erasure'

/** What is typed and ticked while a request is dealt with. */
export interface HandlingForm {
  /** As the field for date and time holds it. */
  readonly due: string
  /** Whom it may be taken from: a later owner is asked about again. */
  readonly takenFrom: string
  /** The last step is open: what would be erased, and the confirmation. */
  readonly isReviewing: boolean
  readonly confirmationId: string
  readonly note: string
}

export const openForm = (request: ErasureRequest): HandlingForm => ({
  due: toLocalDateTimeInput(proposedDueTime(request, Date.now())),
  takenFrom: '',
  isReviewing: false,
  confirmationId: '',
  note: '',
})

/** What is ticked and confirmed holds for one step only. */
export const STEP_DONE = { takenFrom: '', isReviewing: false, confirmationId: '' }

export interface HandlingProps {
  readonly request: ErasureRequest
  readonly desk: ErasureDesk
  readonly form: HandlingForm
  readonly onChange: (next: Partial<HandlingForm>) => void
}
