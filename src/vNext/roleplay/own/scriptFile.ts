import { decodeTextBytes } from '../../shell/kit/device/decodeText'

export const MAX_SCRIPT_NAME = 24
export const MAX_SCRIPT_TEXT = 50_000
export const SCRIPT_FILES = '.txt,.md,text/plain,text/markdown'

/** The beginning of a text, without half a character at its end. */
const cut = (text: string, max: number): string => text.slice(0, max).replace(/[\ud800-\udbff]$/, '')

export interface ScriptFile {
  /** What the script may be called. */
  readonly name: string
  readonly text: string
  readonly isCut: boolean
  readonly isGb18030: boolean
}

export async function readScriptFile(file: File): Promise<ScriptFile> {
  const { text, encoding } = decodeTextBytes(new Uint8Array(await file.arrayBuffer()))
  return {
    name: cut(file.name.replace(/\.(?:txt|md)$/i, ''), MAX_SCRIPT_NAME),
    text: cut(text, MAX_SCRIPT_TEXT),
    isCut: text.length > MAX_SCRIPT_TEXT,
    isGb18030: encoding === 'gb18030',
  }
}
