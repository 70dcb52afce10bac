import { mergeLists, type SharedField } from '../../shell/kit/data/mergeChanges'

/** Tags and trigger words as people type them: between blanks, or commas of either script. */
export const splitWords = (text: string): string[] => text.split(/[\s,，、]+/).filter(word => word !== '')

export const joinWords = (words: readonly string[]): string => words.join(' ')

/** A field of such words: what either side has added or removed holds. */
export const wordsField = (label: string): SharedField<string> => ({
  label,
  meaning: splitWords,
  merge: (before, mine, theirs) =>
    joinWords(mergeLists<string>()(splitWords(before), splitWords(mine), splitWords(theirs))),
})
