import type { DocJobMode } from '../../core/api/types'

export type DocExportKind = 'docx' | 'pptx' | 'xlsx'

/** The document that came with the question of an answer. */
export interface DocSource {
  readonly name: string
  /** Further files of the same question. */
  readonly otherFiles: number
  readonly chars: number
  /** Absent when its upload failed: the server cannot edit it then. */
  readonly docFileId: string | undefined
  readonly exportKind: DocExportKind
  readonly canInplace: boolean
  /** What the user asked for. */
  readonly instruction: string
}

/** A job that still waits for its instruction. */
export interface JobDraft {
  /** The answer that it belongs to. */
  readonly msgId: string
  readonly source: DocSource
  readonly mode: DocJobMode
}
