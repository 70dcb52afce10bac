export type TextEncodingName = 'utf-16' | 'utf-8' | 'gb18030'

export interface DecodedText {
  readonly text: string
  readonly encoding: TextEncodingName
}

/** Text files from Windows are often UTF-16 or GB18030, and say so at most by their first two bytes. */
export function decodeTextBytes(bytes: Uint8Array): DecodedText {
  const utf16 = utf16Label(bytes)
  const wide = utf16 ? decode(bytes, utf16) : null
  if (wide !== null) return { text: wide, encoding: 'utf-16' }

  const text = new TextDecoder().decode(bytes)
  const chinese = isMostlyBroken(text) ? decode(bytes, 'gb18030') : null
  return chinese === null ? { text, encoding: 'utf-8' } : { text: chinese, encoding: 'gb18030' }
}

export async function readTextFile(file: Blob): Promise<string> {
  return decodeTextBytes(new Uint8Array(await file.arrayBuffer())).text.trim()
}

/** Null in a browser without the decoder. */
function decode(bytes: Uint8Array, label: string): string | null {
  try {
    return new TextDecoder(label).decode(bytes)
  } catch {
    return null
  }
}

/** A damaged byte or two do not make another encoding; text in another one breaks at nearly every character. */
function isMostlyBroken(text: string): boolean {
  const broken = text.match(/\ufffd/g)?.length ?? 0
  return broken > 0 && broken * 5 > (text.match(/[^\0-\x7f]/g)?.length ?? 0)
}

function utf16Label([first, second]: Uint8Array): string | null {
  if (first === 0xff && second === 0xfe) return 'utf-16le'
  return first === 0xfe && second === 0xff ? 'utf-16be' : null
}
