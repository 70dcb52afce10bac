import { BUILD_SETTINGS } from '../../../core/settings'

export const UPDATE_PUBLIC_KEY_HEX = BUILD_SETTINGS.updatePublicKey

const SIGNATURE_BYTES = 64

export function decodePublicKeyHex(hex: string): Uint8Array {
  if (!/^[0-9a-f]{64}$/.test(hex)) throw new Error('invalid Ed25519 public key')
  return Uint8Array.from(hex.match(/../g) ?? [], pair => Number.parseInt(pair, 16))
}

/** Checks a base64 Ed25519 signature over a text. */
export async function verifyUpdateSignature(
  signature: string,
  text: string,
  publicKeyHex: string = UPDATE_PUBLIC_KEY_HEX,
): Promise<'unsigned' | 'ok' | 'bad'> {
  if (signature === '') return 'unsigned'
  try {
    const bytes = Uint8Array.from(atob(signature), character => character.charCodeAt(0))
    if (bytes.length !== SIGNATURE_BYTES) return 'bad'
    const publicKey = decodePublicKeyHex(publicKeyHex)
    const { verifyAsync } = await loadEd25519()
    // Strict rules: the looser ones accept several forms of one signature.
    const isValid = await verifyAsync(bytes, new TextEncoder().encode(text), publicKey, { zip215: false })
    return isValid ? 'ok' : 'bad'
  } catch {
    return 'bad'
  }
}

/** Fetched by the updater alone. */
async function loadEd25519() {
  const ed25519 = await import('@noble/ed25519')
  if (!globalThis.crypto?.subtle) {
    // Pages without a secure origin have no digests of their own.
    const { sha512 } = await import('@noble/hashes/sha2.js')
    ed25519.hashes.sha512Async = async message => sha512(message)
  }
  return ed25519
}
