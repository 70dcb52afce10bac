export { parseReplyChoices, type ReplyChoice, stripChoiceList } from './protocol/choices'
export { extractQuickReplies, QUICK_REPLY_MAX } from './protocol/quickReplies'
