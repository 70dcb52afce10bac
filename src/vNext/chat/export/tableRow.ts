/** A formula in a table row, whose bars do not end the cell. */
const CELL_FORMULA = /(?<![\w$])\$(?=\S)[^$]*[^\s$]\$(?!\d)/g

/** The trimmed cells of a table line; "\|" is a bar inside a cell, and "<br>" breaks its line. */
export function splitTableRow(line: string): string[] {
  return line
    .trim()
    .replace(CELL_FORMULA, formula => formula.replace(/(?<!\\)\|/g, '\\|'))
    .replace(/^\|/, '')
    .replace(/(?<!\\)\|$/, '')
    .split(/(?<!\\)\|/)
    .map(cell =>
      cell
        .replaceAll('\\|', '|')
        .replace(/\s*<br\s*\/?>\s*/gi, '\n')
        .trim(),
    )
}
