/** How many narrow characters a text is wide: Chinese ones count double. */
export function displayWidth(text: string): number {
  let width = 0
  for (let index = 0; index < text.length; index++) width += text.charCodeAt(index) > 255 ? 2 : 1
  return width
}
