import type { Language } from '../../core/i18n/language'
import type { TourChoice, TourLine, TourStep, TourStepId } from './tourSteps'

export const TOUR_TICK_MS = 18
export const TOUR_LINE_PAUSE_TICKS = 7
export const TOUR_NEXT_STEP_DELAY_MS = 420

export interface TextRun {
  readonly text: string
  readonly bold: boolean
}

export interface PreparedTourLine {
  readonly icon: string | undefined
  readonly tokens: readonly TextRun[]
  readonly gap: boolean
  /** How many ticks it takes to type; an icon takes one. */
  readonly chars: number
}

export interface PreparedTourStep extends Omit<TourStep, 'lines'> {
  readonly lines: readonly PreparedTourLine[]
  readonly total: number
}

export function splitBoldRuns(text: string): TextRun[] {
  return text
    .split('**')
    .map((run, index) => ({ text: run, bold: index % 2 === 1 }))
    .filter(run => run.text !== '')
}

export function prepareTourStep(step: TourStep, translate: (key: string) => string): PreparedTourStep {
  const lines = step.lines.map(line => prepareLine(line, translate))
  return { ...step, lines, total: lines.reduce((sum, line) => sum + line.chars, 0) }
}

function prepareLine({ icon, text, gap = false }: TourLine, translate: (key: string) => string) {
  const tokens = splitBoldRuns(translate(text))
  const chars = tokens.reduce((sum, run) => sum + run.text.length, icon ? 1 : 0)
  return { icon, tokens, gap, chars }
}

/** Where the talk stands: what was said, and how much of the newest step is typed. */
export interface TourRun {
  readonly past: readonly { readonly step: TourStepId; readonly picked?: TourChoice }[]
  readonly step: TourStepId
  readonly shown: number
  /** Ticks to wait before the next character. */
  readonly pause: number
}

export const TOUR_START: TourRun = { past: [], step: 'hello', shown: 0, pause: 0 }

/** Characters in one tick. English says the same with more than twice as many as Chinese. */
export const TOUR_PACES = { zh: 1, en: 3 } as const satisfies Record<Language, number>

/** One tick of the typewriter; at the pace "whole" it shows the step at once. */
export function typeNext(run: TourRun, step: PreparedTourStep, pace: number | 'whole'): TourRun {
  if (run.shown >= step.total) return run
  if (run.pause > 0) return { ...run, pause: run.pause - 1 }
  if (pace === 'whole') return { ...run, shown: step.total }
  const lineEnd = endOfLineAfter(step, run.shown)
  const shown = Math.min(run.shown + pace, lineEnd)
  return { ...run, shown, pause: shown === lineEnd && shown < step.total ? TOUR_LINE_PAUSE_TICKS : 0 }
}

/** Where the line ends that the next character belongs to. */
function endOfLineAfter(step: PreparedTourStep, shown: number): number {
  let end = 0
  for (const { chars } of step.lines) {
    end += chars
    if (end > shown) break
  }
  return end
}

export function completeStep(run: TourRun, step: PreparedTourStep): TourRun {
  return { ...run, shown: Math.max(run.shown, step.total), pause: 0 }
}

/** Goes on from a step, by itself or with the user's choice; a step that was left already stays left. */
export function leaveStep(run: TourRun, from: TourStepId, next: TourStepId, picked?: TourChoice): TourRun {
  if (run.step !== from) return run
  return { past: [...run.past, { step: from, ...(picked && { picked }) }], step: next, shown: 0, pause: 0 }
}
