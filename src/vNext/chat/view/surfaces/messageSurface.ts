import type { ChatItem } from '../../../core/api/types'

export interface MessageSurfaceProps {
  readonly item: ChatItem
  readonly open: boolean
}
