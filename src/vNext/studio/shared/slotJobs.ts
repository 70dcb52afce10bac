/**
 * The pictures being compressed, by the slot that they will fill. A later job for the same slot supersedes
 * the earlier one, whichever is done first. Never changed in place.
 */
export type SlotJobs = Readonly<Record<string, number>>

export const EMPTY_SLOT_JOBS: SlotJobs = {}

export const withSlotJob = (jobs: SlotJobs, slot: string, job: number): SlotJobs => ({ ...jobs, [slot]: job })

export const hasSlotJob = (jobs: SlotJobs, slot: string): boolean => Object.hasOwn(jobs, slot)

export const hasAnySlotJob = (jobs: SlotJobs): boolean => Object.keys(jobs).length > 0

export const isSlotJobCurrent = (jobs: SlotJobs, slot: string, job: number): boolean =>
  hasSlotJob(jobs, slot) && jobs[slot] === job

export function withoutSlotJob(jobs: SlotJobs, slot: string): SlotJobs {
  if (!hasSlotJob(jobs, slot)) return jobs
  const { [slot]: _ended, ...rest } = jobs
  return rest
}

export const withoutSlotJobIfCurrent = (jobs: SlotJobs, slot: string, job: number): SlotJobs =>
  isSlotJobCurrent(jobs, slot, job) ? withoutSlotJob(jobs, slot) : jobs
