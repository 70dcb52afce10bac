export {
  CHOICE_LABEL_MAX,
  choiceAction,
  isChoiceBlock,
  parseReplyChoices,
  type ReplyChoice,
  shortChoiceLabel,
  stripChoiceList,
  stripEmphasis,
} from './protocol/choices'
export { extractQuickReplies, QUICK_REPLY_MAX } from './protocol/quickReplies'
