const STEPS: readonly (readonly [RegExp, string])[] = [
  [/```[\s\S]*?```/g, ' '],
  // Of code that was cut off the words are all there is.
  [/```[\w+#-]*/g, ' '],
  [/`([^`\n]*)`/g, '$1'],
  [/!\[[^\]]*\]\([^)]*\)/g, ''],
  [/\[([^\]]*)\]\([^)]*\)/g, '$1'],
  [/\*\*([^*_\n]+)\*\*/g, '$1'],
  [/__([^*_\n]+)__/g, '$1'],
  [/(^|[^*\w])\*([^*\n]+)\*(?!\w)/g, '$1$2'],
  [/(^|[^_\w])_([^_\n]+)_(?!\w)/g, '$1$2'],
  [/~~([^~\n]+)~~/g, '$1'],
  [/^ {0,3}#{1,6}\s+/gm, ''],
  [/^ {0,3}> ?/gm, ''],
  [/^\s*[-*+]\s+/gm, ''],
  [/\s+/g, ' '],
]

/** An answer as one line without marks, for lists of conversations. */
export function markdownToPlainText(markdown: string): string {
  return STEPS.reduce((text, [pattern, replacement]) => text.replace(pattern, replacement), markdown).trim()
}
