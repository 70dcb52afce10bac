/** Tags and trigger words as people type them: between blanks, or commas of either script. */
export const splitWords = (text: string): string[] => text.split(/[\s,，、]+/).filter(word => word !== '')

export const joinWords = (words: readonly string[]): string => words.join(' ')
