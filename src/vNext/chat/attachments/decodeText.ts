export type TextEncodingName = 'utf-16' | 'utf-8' | 'gb18030'

export interface DecodedText {
  readonly text: string
  readonly encoding: TextEncodingName
}

/** Text files from Windows are often UTF-16 or GB18030, and say so at most by their first two bytes. */
export function decodeTextBytes(bytes: Uint8Array): DecodedText {
  const utf16 = utf16Label(bytes)
  const attempts = [
    ...(utf16 ? [{ encoding: 'utf-16', label: utf16, fatal: false } as const] : []),
    { encoding: 'utf-8', label: 'utf-8', fatal: true },
    { encoding: 'gb18030', label: 'gb18030', fatal: false },
  ] as const
  for (const { encoding, label, fatal } of attempts) {
    try {
      return { text: new TextDecoder(label, { fatal }).decode(bytes), encoding }
    } catch {
      // Not in this encoding, or a browser without its decoder.
    }
  }
  return { text: new TextDecoder().decode(bytes), encoding: 'utf-8' }
}

export async function readTextFile(file: Blob): Promise<string> {
  return decodeTextBytes(new Uint8Array(await file.arrayBuffer())).text.trim()
}

function utf16Label([first, second]: Uint8Array): string | null {
  if (first === 0xff && second === 0xfe) return 'utf-16le'
  return first === 0xfe && second === 0xff ? 'utf-16be' : null
}
