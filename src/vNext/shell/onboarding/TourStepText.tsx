import { classes } from '../kit/ui'
import type { PreparedTourLine, PreparedTourStep, TextRun } from './tourRun'

interface TourStepTextProps {
  readonly step: PreparedTourStep
  /** How many characters are typed. */
  readonly shown: number
}

export function TourStepText({ step, shown }: TourStepTextProps) {
  const isTyping = shown < step.total
  const lines = typedLines(step.lines, shown)
  return (
    <div className="qc-onboard-text">
      {lines.map(({ line, tokens }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: lines only ever grow at the end
        <p key={index} className={classes(line.gap && 'has-gap')}>
          {line.icon && <span className="qc-onboard-icon">{line.icon} </span>}
          {tokens.map((run, at) =>
            // biome-ignore lint/suspicious/noArrayIndexKey: so do the runs of a line
            run.bold ? <b key={at}>{run.text}</b> : <span key={at}>{run.text}</span>,
          )}
          {isTyping && index === lines.length - 1 && <Caret />}
        </p>
      ))}
      {lines.length === 0 && (
        <p>
          <Caret />
        </p>
      )}
    </div>
  )
}

const Caret = () => <i className="qc-onboard-caret" aria-hidden="true" />

function typedLines(lines: readonly PreparedTourLine[], shown: number) {
  const typed: { line: PreparedTourLine; tokens: TextRun[] }[] = []
  let left = shown
  for (const line of lines) {
    if (left <= 0) break
    typed.push({ line, tokens: cutRuns(line.tokens, left - (line.icon ? 1 : 0)) })
    left -= line.chars
  }
  return typed
}

function cutRuns(runs: readonly TextRun[], length: number): TextRun[] {
  let left = length
  return runs
    .map(run => {
      const text = run.text.slice(0, Math.max(0, left))
      left -= run.text.length
      return { ...run, text }
    })
    .filter(run => run.text !== '')
}
