const TEMPLATE_VARIABLE_PATTERN = /\{\{\s*([^{}\s][^{}]*)\}\}/g

/** The names of the gaps in a command's text, each once. */
export function templateVariables(template: string): string[] {
  const names = [...template.matchAll(TEMPLATE_VARIABLE_PATTERN)].map(([, name = '']) => name.trim())
  return [...new Set(names)]
}

export type TemplateValues = Readonly<Record<string, string>>

/** What was typed for a gap. Its name is the user's own and may be one that every object knows. */
export const templateValue = (values: TemplateValues, name: string): string =>
  Object.hasOwn(values, name) ? (values[name] ?? '') : ''

export const fillTemplate = (template: string, values: TemplateValues): string =>
  template.replace(TEMPLATE_VARIABLE_PATTERN, (_gap, name: string) =>
    templateValue(values, name.trim()).trim(),
  )

export const quoteLines = (text: string): string =>
  text
    .trim()
    .split(/\r\n?|\n/)
    .map(line => `> ${line}`)
    .join('\n')

/** A command about one message. */
export const draftWithQuote = (command: string, message: string): string =>
  `${command.trim()}\n${quoteLines(message)}`

/** A command at the head of a draft: the user goes on below it. */
export const draftLine = (command: string): string => `${command.trim()}\n`
