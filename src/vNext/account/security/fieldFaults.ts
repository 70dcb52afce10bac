import { useState } from 'react'
import type { ErrorCode } from '../../core/api/errorCodes'
import type { ApiError } from '../../core/errors'

/** Refusals of the backend that one field answers for, by their code. All others are told in a toast. */
export type FieldCodes<Name extends string> = Readonly<Partial<Record<ErrorCode, Name>>>

interface FieldFaults<Name extends string> {
  /** Shown as it is. */
  readonly textAt: (field: Name) => string | undefined
  readonly show: (field: Name, text: string) => void
  readonly clear: () => void
  /** Puts a refusal to its field; false where no field can mend it. */
  readonly take: (error: ApiError) => boolean
}

/** What is wrong with a form, one thing at a time, at the field where it can be mended. */
export function useFieldFaults<Name extends string>(codes: FieldCodes<Name>): FieldFaults<Name> {
  const [fault, setFault] = useState<{ field: Name; text: string } | null>(null)
  const show = (field: Name, text: string) => setFault({ field, text })
  return {
    textAt: field => (fault?.field === field ? fault.text : undefined),
    show,
    clear: () => setFault(null),
    take: error => {
      const field = codes[error.code]
      if (field !== undefined) show(field, error.message)
      return field !== undefined
    },
  }
}
