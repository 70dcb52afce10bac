/** A part of the text by code units, without the half character that a cut can leave at either end. */
export const cutText = (text: string, start: number, end: number) =>
  text.slice(start, end).replace(/^[\uDC00-\uDFFF]|[\uD800-\uDBFF]$/g, '')
