import type { ApiError } from '../../errors'
import type { UsageRecord } from './billing'
import type {
  FileDescriptor,
  GeneratedImageRef,
  ImageRef,
  MessageStatus,
  OutgoingImage,
  SearchSource,
  SearchStatus,
  Stateboard,
} from './chat'

/** One message as the chat shows it and the device's caches keep it. */
export interface ChatItem {
  /** The stored message's id, or a local one for items made by a running turn. */
  id: string
  serverId?: string
  requestId?: string
  role: 'user' | 'assistant'
  /** Empty for an answer that consists of pictures. */
  content: string
  images?: (ImageRef | OutgoingImage)[]
  /** How many pictures were left out when the item went into a cache of the device. */
  imagesOmitted?: number
  files?: FileDescriptor[]
  genImages?: GeneratedImageRef[]
  status: MessageStatus
  model?: string | null
  usage?: UsageRecord | null
  reasoning?: string
  sources?: SearchSource[]
  searchStatus?: SearchStatus
  stateboard?: Stateboard
  /** "length" when the answer was cut at the length limit. */
  finishReason?: string
  error?: ApiError
  /** The server was still writing it when it was loaded. */
  isUnderway?: true
  /** From the start of the turn to its first visible piece. */
  firstTokenMs?: number
  createdAt: string
}
