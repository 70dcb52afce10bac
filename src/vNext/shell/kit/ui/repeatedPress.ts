/**
 * Whether a click is the rest of a double click. Where the first press makes a button ask "really?", the second
 * would answer a question that nobody has read.
 */
export const isRepeatedPress = ({ detail }: { readonly detail: number }): boolean => detail > 1
