import type { ChatItem } from '../../core/api/types'
import type { DocActions } from './DocumentButtons'

/** The character that speaks in a role-play conversation. */
export interface RoleplayPersona {
  readonly name: string
  readonly avatarSrc: string | null
}

export interface MessageItemProps {
  readonly item: ChatItem
  /** The model's name; empty without a model. */
  readonly modelName: string
  /** The model edits pictures: an answer that has not begun shows its progress. */
  readonly imageEditRun: boolean
  /** The message was just looked up. */
  readonly flash: boolean
  /** The user asked for its tools. */
  readonly toolbarVisible: boolean
  /** Its tools show without being asked for. */
  readonly offersTools: boolean
  readonly docActions?: DocActions | undefined
  /** The state board is shown elsewhere. */
  readonly hideBoardFence?: boolean | undefined
  /** The numbered options are shown elsewhere. */
  readonly hideStoryOptions?: boolean | undefined
  readonly roleplayPersona?: RoleplayPersona | undefined
}
