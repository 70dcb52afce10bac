import { lazyPart } from '../../shell/kit/ui/LazyPart'

/** An empty chat does without the messages, which bring half of what the page can do. */
export const MessageListPart = lazyPart(() => import('./MessageList'), 'MessageList')
