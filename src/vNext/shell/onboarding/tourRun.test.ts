import { describe, expect, it } from 'vitest'
import { completeStep, leaveStep, prepareTourStep, TOUR_START, type TourRun, typeNext } from './tourRun'
import { type TourStep, type TourTrait, tourStepsFor } from './tourSteps'

const asWritten = (text: string) => text
const THREE_LINES: TourStep = {
  id: 'hello',
  lines: [{ icon: '👋', text: '**四个字吧**' }, { text: '一二三**四**五', gap: true }, { text: '12345' }],
}

describe('a prepared step', () => {
  it('is translated, split at its bold marks and measured', () => {
    const english = (text: string) => (text === '12345' ? 'one **to** five' : text)
    const { lines, total } = prepareTourStep(THREE_LINES, english)
    expect(lines.map(line => [line.chars, line.gap])).toEqual([
      [5, false],
      [5, true],
      [11, false],
    ])
    expect(total).toBe(21)
    expect(lines[2]?.tokens).toEqual([
      { text: 'one ', bold: false },
      { text: 'to', bold: true },
      { text: ' five', bold: false },
    ])
  })
})

describe('typing', () => {
  const step = prepareTourStep(THREE_LINES, asWritten)
  const ticksUntilTyped = (pace: number | 'whole') => {
    const shown: number[] = []
    for (let run: TourRun = TOUR_START; run.shown < step.total; shown.push(run.shown))
      run = typeNext(run, step, pace)
    return shown
  }

  it('pauses for seven ticks at the end of each line but the last', () => {
    const shown = ticksUntilTyped(1)
    const ticksAt = (count: number) => shown.filter(value => value === count).length
    expect([ticksAt(4), ticksAt(5), ticksAt(10), ticksAt(15)]).toEqual([1, 8, 8, 1])
    expect(shown).toHaveLength(15 + 14)
    // Two ticks a line of five: none runs on into the next before its pause.
    expect(ticksUntilTyped(3)).toHaveLength(6 + 14)
  })

  it('shows the step at once under reduced motion, and after a tap', () => {
    expect(ticksUntilTyped('whole')).toEqual([15])
    expect(completeStep({ ...TOUR_START, shown: 5, pause: 3 }, step)).toMatchObject({ shown: 15, pause: 0 })
  })

  it('leaves a step once, however often it is answered', () => {
    const once = leaveStep(TOUR_START, 'hello', 'features')
    expect(leaveStep(once, 'hello', 'features')).toBe(once)
  })
})

describe('the script', () => {
  const textsFor = (...traits: TourTrait[]) => JSON.stringify(tourStepsFor(traits))

  it('names the place where this screen has the entries, and no bonus to who has been here before', () => {
    const [wide, workbench, classic] = (['wide', 'workbench', 'classic'] as const).map(place =>
      textsFor('veteran', place),
    )
    expect(wide).toContain('**左侧导航**')
    expect(wide).not.toContain('drawer-entry')
    expect(workbench).toContain('「图片」')
    expect(classic).toContain('「生成图片」')
    expect(workbench).not.toContain('体验金')
    expect(textsFor('newcomer', 'classic')).toContain('体验金')
  })

  it('leads from every step to one that ends the tour', () => {
    const steps = tourStepsFor(['newcomer', 'wide'])
    for (const { id, auto, choices, actions } of steps) {
      const next = [auto, ...(choices ?? []).map(choice => choice.next)].filter(Boolean)
      expect(next.length > 0, id).toBe(!actions)
      for (const to of next) expect(steps.findIndex(step => step.id === to)).toBeGreaterThan(-1)
    }
  })
})
