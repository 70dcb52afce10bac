import type { MessageContent } from '../../../core/api/types'

export const messageText = (content: MessageContent) => (typeof content === 'string' ? content : content.text)

/** The same content saying something else; its attachments stay. */
export const withText = (content: MessageContent, text: string): MessageContent =>
  typeof content === 'string' ? text : { ...content, text }
