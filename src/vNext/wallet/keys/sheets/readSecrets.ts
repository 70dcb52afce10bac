import type { ApiKey, RevealedApiKey } from '../../../core/api/types'
import { isSecretNotRecoverable, type NamedSecret } from '../keyTexts'

export interface SecretsRead {
  readonly rows: readonly NamedSecret[]
  /** Keys of which the backend kept no secret. */
  readonly legacyCount: number
  readonly failedNames: readonly string[]
}

/** Reads one secret after the other; stops without a result once nobody wants it any more. */
export async function readSecrets(
  keys: readonly ApiKey[],
  reveal: (keyId: string) => Promise<RevealedApiKey>,
  isWanted: () => boolean,
  onProgress: (done: number) => void,
): Promise<SecretsRead | null> {
  const rows: NamedSecret[] = []
  const failedNames: string[] = []
  let legacyCount = 0
  for (const [index, { id, name }] of keys.entries()) {
    try {
      const { secret } = await reveal(id)
      rows.push({ name, secret })
    } catch (error) {
      if (isSecretNotRecoverable(error)) legacyCount += 1
      else failedNames.push(name)
    }
    if (!isWanted()) return null
    onProgress(index + 1)
  }
  return { rows, legacyCount, failedNames }
}
