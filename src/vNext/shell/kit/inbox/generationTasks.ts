import { acceptsLocalData } from '../../../core/storage/caches'
import { generationTasksKey } from '../../../core/storage/keys'
import { deviceStorage } from '../../../core/storage/safe'

// A user's image and video generations that still run in the background. The studios register them; the
// watcher polls them, and announces those that it could remove.

export const IMAGE_TASK_EXPIRY_MS = 600_000

export type GenerationKind = 'image' | 'video'

export interface GenerationTask {
  readonly id: string
  readonly kind: GenerationKind
  /** Results created after this moment belong to the task. */
  readonly submittedAt: number
  /** When this device first heard of it. */
  readonly registeredAt: number
}

type TaskMap = Map<string, GenerationTask>

interface Registry {
  readonly tasks: TaskMap
  /** What the device held when it was last read or written. */
  readonly stored: string | null
}

const registries = new Map<string, Registry>()

/** The users who are looking at the studio of each kind. */
export const generationWatchers: Record<GenerationKind, string | null> = { image: null, video: null }

export function registerGenerationTask(
  userId: string,
  kind: GenerationKind,
  id: string,
  submittedAt = Date.now(),
): void {
  const tasks = loadGenerationTasks(userId)
  const now = Date.now()
  tasks.set(id, {
    id,
    kind,
    submittedAt: Number.isFinite(submittedAt) ? submittedAt : now,
    // Kept, so that asking again never prolongs an image task's life.
    registeredAt: tasks.get(id)?.registeredAt ?? now,
  })
  persist(userId, tasks)
}

/** True for the one caller that removed the task, who may then announce it. */
export function removeGenerationTask(userId: string, id: string): boolean {
  const tasks = loadGenerationTasks(userId)
  if (!tasks.delete(id)) return false
  persist(userId, tasks)
  return true
}

export function listGenerationTasks(userId: string): GenerationTask[] {
  return [...loadGenerationTasks(userId).values()]
}

/** What the device holds, without the entries that make no sense. */
export function readGenerationTaskRegistry(userId: string): GenerationTask[] {
  const stored = deviceStorage.getJson(generationTasksKey(userId))
  return Array.isArray(stored) ? stored.flatMap(readTask) : []
}

/** Forgets the copy in memory of one user, or of all; the device's copy stays. */
export function dropGenerationTaskCache(userId?: string | null): void {
  if (userId) registries.delete(userId)
  else registries.clear()
}

export function setGenerationWatcher(userId: string, kind: GenerationKind, isWatching: boolean): void {
  if (isWatching) generationWatchers[kind] = userId
  else if (generationWatchers[kind] === userId) generationWatchers[kind] = null
}

export function clearGenerationWatchers(): void {
  generationWatchers.image = null
  generationWatchers.video = null
}

function loadGenerationTasks(userId: string): TaskMap {
  const stored = deviceStorage.get(generationTasksKey(userId))
  const held = registries.get(userId)
  // Another tab may have added tasks since, or told of them and removed them.
  const tasks = held?.stored === stored ? held.tasks : readStored(userId)
  registries.set(userId, { tasks, stored })
  const now = Date.now()
  // One of the future was registered before the clock was set back.
  const expired = [...tasks.values()].filter(
    task => task.kind === 'image' && Math.abs(now - task.registeredAt) >= IMAGE_TASK_EXPIRY_MS,
  )
  for (const task of expired) tasks.delete(task.id)
  if (expired.length > 0) persist(userId, tasks)
  return tasks
}

const readStored = (userId: string): TaskMap =>
  new Map(readGenerationTaskRegistry(userId).map(task => [task.id, task]))

function persist(userId: string, tasks: TaskMap): void {
  const key = generationTasksKey(userId)
  if (tasks.size === 0) deviceStorage.remove(key)
  else if (acceptsLocalData(userId)) deviceStorage.setJson(key, [...tasks.values()])
  registries.set(userId, { tasks, stored: deviceStorage.get(key) })
}

function readTask(stored: unknown): GenerationTask[] {
  if (typeof stored !== 'object' || stored === null) return []
  const { id, kind, submittedAt, registeredAt } = stored as Partial<Record<keyof GenerationTask, unknown>>
  if (typeof id !== 'string' || !isTime(submittedAt) || (kind !== 'image' && kind !== 'video')) return []
  return [{ id, kind, submittedAt, registeredAt: isTime(registeredAt) ? registeredAt : submittedAt }]
}

const isTime = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value)
