import type { ComposeInput, Model } from '../../core/api/types'
import type { ShotTask } from '../videos/tasks/seriesShots'
import { countTrimmedChars } from './shotLine'

/** What is said over each shot, by the id of its task. */
export type ShotLines = Readonly<Record<string, string>>

/** What was written for each shot, else what was suggested: also for one that was finished meanwhile. */
export const linesOfShots = (
  shots: readonly ShotTask[],
  written: ShotLines,
  suggested: ShotLines,
): ShotLines => Object.fromEntries(shots.map(({ id }) => [id, written[id] ?? suggested[id] ?? '']))

export const dubCharCount = (lines: ShotLines): number =>
  Object.values(lines).reduce((total, line) => total + countTrimmedChars(line), 0)

/** A voice is paid by the thousand characters. */
export const dubCost = (charCount: number, voice: Model | null): number =>
  Math.ceil((charCount * (voice?.ttsPricePerKcharMicrounits ?? 0)) / 1000)

/** A shot without a line keeps its own sound. */
export function composeInput(
  shots: readonly ShotTask[],
  dub: { readonly model: string; readonly lines: ShotLines } | null,
): ComposeInput {
  const shotTaskIds = shots.map(({ id }) => id)
  if (!dub) return { shotTaskIds }
  const spoken = shotTaskIds.map(id => [id, (dub.lines[id] ?? '').trim()]).filter(([, line]) => line !== '')
  return { shotTaskIds, dub: { model: dub.model, lines: Object.fromEntries(spoken) } }
}

/** The voice and the lines of an order that was written by `composeInput`; null where it has none. */
export function dubOfOrder(payload: string | null): ComposeInput['dub'] | null {
  const order: ComposeInput | null = payload && JSON.parse(payload)
  if (!order?.dub) return null
  // Its other shots were to keep their own sound.
  const unspoken = order.shotTaskIds.map(id => [id, ''])
  return { ...order.dub, lines: { ...Object.fromEntries(unspoken), ...order.dub.lines } }
}
