const COMMANDS: ReadonlyMap<string, string> = new Map([
  ['rightarrow', '→'],
  ['to', '→'],
  ['leftarrow', '←'],
  ['left', ''],
  ['right', ''],
  ['times', '×'],
  ['div', '÷'],
  ['cdot', '·'],
  ['approx', '≈'],
  ['pm', '±'],
  ['le', '≤'],
  ['leq', '≤'],
  ['ge', '≥'],
  ['geq', '≥'],
  ['ne', '≠'],
  ['neq', '≠'],
  ['infty', '∞'],
  ['sum', 'Σ'],
  ['iiint', '∭'],
  ['iint', '∬'],
  ['oint', '∮'],
  ['int', '∫'],
  ['prod', '∏'],
  ...['lim', 'sin', 'cos', 'tan', 'log', 'ln', 'exp'].map(name => [name, name] as const),
  ['alpha', 'α'],
  ['beta', 'β'],
  ['gamma', 'γ'],
  ['theta', 'θ'],
  ['lambda', 'λ'],
  ['partial', '∂'],
  ['nabla', '∇'],
  ['Delta', 'Δ'],
  ['pi', 'π'],
  ['mu', 'μ'],
  ['sigma', 'σ'],
  ['quad', ' '],
  ['qquad', ' '],
])

// Stand for the braces of a set until those of the notation are gone.
const OPEN_BRACE = '\ue000'
const CLOSE_BRACE = '\ue001'
const ESCAPES: ReadonlyMap<string, string> = new Map([
  ['\\', '\n'],
  ['{', OPEN_BRACE],
  ['}', CLOSE_BRACE],
  ...['%', '$', '_', '&'].map(mark => [mark, mark] as const),
  ...[',', ';', ':', '!'].map(mark => [mark, ' '] as const),
])

/** A formula as readable text; one with commands beyond the table stays as it was written. */
export function latexToText(latex: string): string {
  const flat = unfoldGroups(latex)
  let isReadable = true
  const text = flat.replace(/\\([a-z]+|.)/gi, (command, name) => {
    const replaced = COMMANDS.get(name) ?? ESCAPES.get(name)
    if (replaced === undefined && /[a-z]/i.test(name)) isReadable = false
    return replaced ?? command
  })
  if (!isReadable) return latex.trim()
  return text
    .replace(/[{}]/g, '')
    .replaceAll(OPEN_BRACE, '{')
    .replaceAll(CLOSE_BRACE, '}')
    .split('\n')
    .map(line => line.replace(/\s+/g, ' ').trim())
    .filter(Boolean)
    .join('\n')
}

/** Fractions, roots, texts and indices in one line, from the innermost braces outwards. */
function unfoldGroups(latex: string): string {
  const unfolded = latex
    .replace(/\\frac\s*\{([^{}]*)\}\s*\{([^{}]*)\}/g, (_, a, b) => `${operand(a)} / ${operand(b)}`)
    .replace(/\\sqrt\s*\{([^{}]*)\}/g, '√($1)')
    .replace(/\\(?:text|textbf|textit|mathrm|mathbf|mathit|operatorname)\s*\{([^{}]*)\}/g, '$1')
    .replace(/([\^_])\{([^{}]*)\}/g, '$1($2)')
  return unfolded === latex ? latex : unfoldGroups(unfolded)
}

const operand = (text: string): string => (/[-+*/=<>±×÷ ]|\\[a-z]/i.test(text) ? `(${text})` : text)
