import { useState } from 'react'
import type { ApiKeyWithSecret } from '../../../core/api/types'
import { useIssued } from '../../../shell/kit/data/useIssued'

export interface NewSecrets {
  readonly cameFrom: 'creation' | 'rotation'
  readonly items: readonly ApiKeyWithSecret[]
}

export interface NewSecretsDesk {
  /** Null while there is nothing to show. */
  readonly secrets: NewSecrets | null
  readonly show: (secrets: NewSecrets) => void
  /** The user has a copy: they stay in sight, but do not come back. */
  readonly noteSaved: () => void
  readonly close: () => void
}

/** Keys just made, in full. What was not copied when the sign-in ran out is there again after the next one. */
export function useNewSecrets(): NewSecretsDesk {
  const [unsaved, setUnsaved] = useIssued<NewSecrets>('keys')
  const [secrets, setSecrets] = useState(unsaved)
  const show = (next: NewSecrets | null) => {
    setUnsaved(next)
    setSecrets(next)
  }
  return { secrets, show, noteSaved: () => setUnsaved(null), close: () => show(null) }
}
