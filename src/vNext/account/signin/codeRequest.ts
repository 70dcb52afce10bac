import { isRecord } from '../../core/isRecord'
import { unfinishedStorage } from '../../core/storage/safe'

const STORAGE_KEY = 'qc.vnext.signin.codeRequest'
/** No code is good for longer. */
const LIFE_MS = 15 * 60_000

interface CodeRequest {
  readonly email: string
  readonly inviteCode: string
}

const NOTHING_TYPED: CodeRequest = { email: '', inviteCode: '' }

/** What was typed when a code was asked for: whoever fetches it from the mail may find the page loaded anew. */
export function readCodeRequest(): CodeRequest {
  const stored = unfinishedStorage.getJson(STORAGE_KEY)
  if (!isRecord(stored) || !(Math.abs(Date.now() - Number(stored.at)) < LIFE_MS)) return NOTHING_TYPED
  return { email: String(stored.email ?? ''), inviteCode: String(stored.inviteCode ?? '') }
}

export const noteCodeRequest = (request: Partial<CodeRequest>): void =>
  void unfinishedStorage.setJson(STORAGE_KEY, { ...request, at: Date.now() })

export const forgetCodeRequest = (): void => void unfinishedStorage.remove(STORAGE_KEY)
