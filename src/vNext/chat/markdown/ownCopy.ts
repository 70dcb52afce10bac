/**
 * The same words in memory of their own. Browsers keep a cut piece as a place in the text that it was cut from,
 * and with it that whole text: thousands of them by the end of a long answer.
 */
export const ownCopy = (text: string): string => ` ${text}`.slice(1)
