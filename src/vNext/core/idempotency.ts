/** The key of one user action: sent with every attempt, so that the backend carries it out once. */
export interface IdempotentAction {
  readonly key: string
  renew(): string
}

/** An action kept with the input it was made for; a retry of unchanged input sends both again. */
export interface IdempotentSubmission<Input> {
  readonly action: IdempotentAction
  readonly fingerprint: string
  readonly input: Input
}

const hex = (bytes: Uint8Array) => Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('')

export function randomUuid(): string {
  // Pages on plain http have random bytes but no randomUUID.
  return globalThis.crypto.randomUUID?.() ?? hex(globalThis.crypto.getRandomValues(new Uint8Array(16)))
}

export function makeIdempotencyKey(actionName: string): string {
  const name = actionName.replace(/[^A-Za-z0-9_-]/g, '').slice(0, 24) || 'op'
  return `qc-${name}-${randomUuid()}`
}

export function createIdempotentAction(actionName: string): IdempotentAction {
  let key = makeIdempotencyKey(actionName)
  return {
    get key() {
      return key
    },
    renew() {
      key = makeIdempotencyKey(actionName)
      return key
    },
  }
}

export function reuseIdempotentAction<Input>(
  previous: IdempotentSubmission<Input> | null | undefined,
  actionName: string,
  fingerprint: string,
  buildInput: () => Input,
): IdempotentSubmission<Input> {
  if (previous?.fingerprint === fingerprint) return previous
  return { action: createIdempotentAction(actionName), fingerprint, input: buildInput() }
}

export async function sha256Fingerprint(text: string): Promise<string> {
  const digest = globalThis.crypto?.subtle
  if (!digest) return `raw:${text}`
  return `sha256:${hex(new Uint8Array(await digest.digest('SHA-256', new TextEncoder().encode(text))))}`
}
