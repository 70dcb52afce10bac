const TEMPLATE_VARIABLE_PATTERN = /\{\{\s*([^{}\s][^{}]*)\}\}/g

/** The names of the gaps in a command's text, each once. */
export function templateVariables(template: string): string[] {
  const names = [...template.matchAll(TEMPLATE_VARIABLE_PATTERN)].map(([, name = '']) => name.trim())
  return [...new Set(names)]
}

export function fillTemplate(template: string, values: Readonly<Record<string, string>>): string {
  return template.replace(TEMPLATE_VARIABLE_PATTERN, (_gap, name: string) => {
    const key = name.trim()
    return Object.hasOwn(values, key) ? (values[key] ?? '').trim() : ''
  })
}

export const quoteLines = (text: string): string => text.trim().replace(/^/gm, '> ')

/** A command about one message. */
export const draftWithQuote = (command: string, message: string): string =>
  `${command.trim()}\n${quoteLines(message)}`

/** A command at the head of a draft: the user goes on below it. */
export const draftLine = (command: string): string => `${command.trim()}\n`
