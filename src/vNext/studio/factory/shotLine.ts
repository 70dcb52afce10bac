/** In UTF-16 units, as the text field counts them. */
export const MAX_SHOT_LINE_CHARS = 200

/** What a voice is paid for: characters as people count them. */
export const countTrimmedChars = (line: string): number => [...line.trim()].length
