import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'

export const SOURCES = join(import.meta.dirname, '..')

export interface SourceFile {
  /** Below `src/vNext`, with slashes on every system. */
  readonly path: string
  readonly text: string
}

export function sourceFiles(kind: RegExp): SourceFile[] {
  return readdirSync(SOURCES, { recursive: true, encoding: 'utf8' })
    .filter(file => kind.test(file))
    .map(file => ({ path: file.replaceAll('\\', '/'), text: readFileSync(join(SOURCES, file), 'utf8') }))
}
