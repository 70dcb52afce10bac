/** Code and formulas in a table row, whose bars do not end the cell. */
const WHOLE = /(?<![\\`])(`+)(?!`).+?(?<!`)\1(?!`)|(?<![\w$])\$(?=\S)[^$]*[^\s$]\$(?!\d)/g
const SEPARATOR = /^(?=.*-)(?=.*\|)[\s:|-]+$/

/** Whether a table begins with this line; the outer bars may be missing. */
export const isTableHead = (line: string, next = ''): boolean => line.includes('|') && SEPARATOR.test(next)

/** The trimmed cells of a table line; "\|" is a bar inside a cell, and "<br>" breaks its line. */
export function splitTableRow(line: string): string[] {
  return line
    .trim()
    .replace(WHOLE, part => part.replace(/(?<!\\)\|/g, '\\|'))
    .replace(/^\|/, '')
    .replace(/(?<!\\)\|$/, '')
    .split(/(?<!\\)\|/)
    .map(cell =>
      cell
        .replaceAll('\\|', '|')
        .replace(/(?<!\s)\s*<br\s*\/?>\s*/gi, '\n')
        .trim(),
    )
}
