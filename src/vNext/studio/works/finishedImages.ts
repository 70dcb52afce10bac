import type { GalleryImage } from '../../core/api/types'
import { cutText } from '../../core/cutText'
import { translate } from '../../core/i18n/translate'
import { acceptsLocalData } from '../../core/storage/caches'
import { forgetImageDelivery, type ImageDelivery, readImageDelivery } from '../../core/storage/deliveries'
import { stripMaskEditPrefix } from '../../core/storage/imageLibrary'
import { accountDataKey } from '../../core/storage/keys'
import { deviceStorage } from '../../core/storage/safe'
import {
  type GenerationNotice,
  type GenerationTask,
  listGenerationTasks,
  removeGenerationTask,
} from '../../shell/kit/inbox'
import type { MaskEdit } from './maskedComposite'

// Generations whose answer nobody saw: their pictures turn up in the relay box and find their way home here.

/** More than the first page of the relay box holds, several times over. */
const MAX_OWNERS = 200
const NOTICE_LENGTH = 40

type Owners = ReadonlyMap<string, string>

const ownersKey = (userId: string) => accountDataKey(userId, 'images.owners')

/** Which generation each picture belongs to, by ids. It outlives the generation, so that no other takes them. */
function readOwners(userId: string): Owners {
  const stored = deviceStorage.getJson(ownersKey(userId))
  const isPair = (entry: unknown): entry is [string, string] =>
    Array.isArray(entry) && typeof entry[0] === 'string' && typeof entry[1] === 'string'
  return new Map(Array.isArray(stored) ? stored.filter(isPair) : [])
}

/** Changes whenever pictures have come home, to whichever tab and by whichever way. */
export const arrivalsMark = (userId: string): string | null => deviceStorage.get(ownersKey(userId))

/** Notes whose pictures these are, once an answer or a match has told. */
export function claimImages(
  userId: string,
  taskId: string,
  images: readonly { readonly id: string }[],
): void {
  if (!acceptsLocalData(userId)) return
  const owners = new Map(readOwners(userId))
  for (const { id } of images) owners.set(id, taskId)
  deviceStorage.setJson(ownersKey(userId), [...owners].slice(-MAX_OWNERS))
}

/** Belongs to no generation that is still awaited. */
const NOBODY = ''

/** Pictures that are there before a generation begins are none of its own, whatever the clocks say. */
export function disownImages(userId: string, images: readonly GalleryImage[]): void {
  const owners = readOwners(userId)
  // Older ones than any generation begun are nobody's anyway, and would push others out of the notes.
  const oldestStart = Math.min(...listGenerationTasks(userId).map(({ submittedAt }) => submittedAt))
  const free = images.filter(({ id, createdAt }) => !owners.has(id) && Date.parse(createdAt) >= oldestStart)
  if (free.length > 0) claimImages(userId, NOBODY, free)
}

export interface AwaitedImages {
  readonly task: GenerationTask
  /** Null when the device no longer knows what was asked for: then it was one picture. */
  readonly delivery: ImageDelivery | null
}

const isMaskedEdit = ({ prompt }: GalleryImage) => stripMaskEditPrefix(prompt) !== prompt

/**
 * Gives each picture to one generation only: the oldest generation first, as many as it asked for, the oldest
 * pictures first. Pictures with the very prompt that was sent go before all others.
 */
function shareOutImages(
  awaited: readonly AwaitedImages[],
  images: readonly GalleryImage[],
  owners: Owners,
): ReadonlyMap<string, readonly GalleryImage[]> {
  const oldestFirst = images
    .map(image => ({ image, createdAt: Date.parse(image.createdAt) }))
    .sort((a, b) => a.createdAt - b.createdAt)
  const tasks = [...awaited].sort(
    (a, b) => a.task.submittedAt - b.task.submittedAt || a.task.registeredAt - b.task.registeredAt,
  )
  const shares = new Map(
    tasks.map(({ task }) => [
      task.id,
      oldestFirst.filter(({ image }) => owners.get(image.id) === task.id).map(({ image }) => image),
    ]),
  )
  // What was synced comes from another device, or is the copy of a finished edit: nothing just drawn here.
  const free = new Set(oldestFirst.filter(({ image }) => !image.syncedAt && !owners.has(image.id)))

  const hand = (fits: (awaited: AwaitedImages, image: GalleryImage) => boolean) => {
    for (const wanted of tasks) {
      const share = shares.get(wanted.task.id) ?? []
      for (const entry of free) {
        if (share.length >= countOf(wanted)) break
        if (!(entry.createdAt > wanted.task.submittedAt) || !fits(wanted, entry.image)) continue
        share.push(entry.image)
        free.delete(entry)
      }
    }
  }
  hand(({ delivery }, { prompt }) => delivery?.prompt === prompt)
  // A backend may tidy prompts. What a mask belongs to must still be a masked edit, and the other way round.
  hand(({ delivery }, image) => !delivery || isMaskedEdit(image) === (delivery.edit !== null))
  return shares
}

const countOf = ({ delivery }: AwaitedImages) => delivery?.count ?? 1

export interface FinishedImages {
  readonly task: GenerationTask
  readonly images: readonly GalleryImage[]
}

interface CollectOptions {
  readonly userId: string
  /** The first page of the relay box. */
  readonly images: readonly GalleryImage[]
  /** Answers whether the picture is in the works library; a rejection counts as no. */
  readonly save: (image: GalleryImage, edit: MaskEdit | null) => Promise<boolean>
  /** Asked after every wait; no ends the collecting. */
  readonly isWanted?: () => boolean
}

/**
 * Saves the pictures of the user's background generations. Answers the generations that were finished by
 * this call, each to be announced once; one that still lacks pictures, or could not save one, stays registered.
 */
export async function collectFinishedImages({
  userId,
  images,
  save,
  isWanted = () => true,
}: CollectOptions): Promise<FinishedImages[]> {
  const tasks = listGenerationTasks(userId).filter(({ kind }) => kind === 'image')
  if (tasks.length === 0 || images.length === 0) return []
  const awaited = await Promise.all(
    tasks.map(async task => ({ task, delivery: await readImageDelivery(userId, task.id) })),
  )
  if (!isWanted()) return []
  const shares = shareOutImages(awaited, images, readOwners(userId))
  for (const [taskId, share] of shares) if (share.length > 0) claimImages(userId, taskId, share)

  const finished: FinishedImages[] = []
  for (const { task, delivery } of awaited) {
    const share = shares.get(task.id) ?? []
    let savedCount = 0
    for (const image of share) {
      if (await save(image, delivery?.edit ?? null).catch(() => false)) savedCount += 1
      if (!isWanted()) return finished
    }
    if (savedCount < countOf({ task, delivery })) continue
    if (settleImageTask(userId, task.id)) finished.push({ task, images: share })
  }
  return finished
}

/** True for the one caller that ended the generation, who may then announce it. */
export function settleImageTask(userId: string, taskId: string): boolean {
  void forgetImageDelivery(userId, taskId)
  return removeGenerationTask(userId, taskId)
}

/** Whether the pictures of a generation have been brought home, by whichever page. */
export const isImageTaskFinished = (userId: string, taskId: string): boolean =>
  !listGenerationTasks(userId).some(({ id }) => id === taskId) &&
  [...readOwners(userId).values()].includes(taskId)

/** The pictures that a generation is known to have made. */
export function imagesOfTask(
  userId: string,
  taskId: string,
  images: readonly GalleryImage[],
): readonly GalleryImage[] {
  const owners = readOwners(userId)
  return images.filter(({ id }) => owners.get(id) === taskId)
}

const doubtfulKey = (userId: string) => accountDataKey(userId, 'images.doubtful')

function readDoubtful(userId: string): readonly unknown[] {
  const stored = deviceStorage.getJson(doubtfulKey(userId))
  return Array.isArray(stored) ? stored : []
}

/** Notes whether it is unknown if a generation has ever begun: the request may not have left the device. */
export function noteDoubt(userId: string, taskId: string, isDoubtful: boolean): void {
  if (!acceptsLocalData(userId)) return
  const others = listGenerationTasks(userId).filter(({ id }) => id !== taskId)
  const known = readDoubtful(userId).filter(doubtful => others.some(({ id }) => id === doubtful))
  deviceStorage.setJson(doubtfulKey(userId), isDoubtful ? [...known, taskId] : known)
}

export interface AwaitedTask {
  readonly task: GenerationTask
  readonly isDoubtful: boolean
}

/**
 * A generation of which no picture has turned up yet: the last one ordered here if it is in doubt, else the oldest.
 * Others in doubt are waited for in silence: who has ordered something else since would take it for that.
 */
export function awaitedTask(userId: string, lastOrderKey: string | null): AwaitedTask | null {
  const answered = new Set(readOwners(userId).values())
  const doubtful = readDoubtful(userId)
  const awaited = listGenerationTasks(userId)
    .filter(({ id, kind }) => kind === 'image' && !answered.has(id))
    .sort((a, b) => a.registeredAt - b.registeredAt)
    .map(task => ({ task, isDoubtful: doubtful.includes(task.id) }))
  const isLastInDoubt = ({ task, isDoubtful }: AwaitedTask) => isDoubtful && task.id === lastOrderKey
  return awaited.find(isLastInDoubt) ?? awaited.find(({ isDoubtful }) => !isDoubtful) ?? null
}

/** What is said when pictures are there, with the beginning of the description as the user wrote it. */
export const imagesDoneNotice = (userId: string, prompt: string): GenerationNotice => ({
  userId,
  kind: 'image',
  title: translate('图片生成完成'),
  body: cutText(stripMaskEditPrefix(prompt), NOTICE_LENGTH) || translate('图片已就绪'),
  route: '/images',
})
