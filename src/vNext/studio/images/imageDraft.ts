import { isRecord } from '../../core/isRecord'
import { acceptsLocalData } from '../../core/storage/caches'
import { type SafeStorage, tabStorage, unfinishedStorage } from '../../core/storage/safe'

// What the user was about to generate survives a reload of the tab. The pictures have a key of their own: the storage
// may have no room for them, and the text must stay all the same. On a phone the text alone outlives the app.

export const imageDraftKey = (userId: string) => `qc.vnext.images.draft.${userId}`
export const imageDraftImagesKey = (userId: string) => `${imageDraftKey(userId)}.images`

export interface ImageStudioDraft {
  readonly prompt: string
  readonly size: string
  readonly count: number
  readonly modelId?: string
}

export interface ImageStudioDraftImages {
  readonly refSelf: string | null
  readonly refTarget: string | null
  readonly editBase: string | null
  readonly editOverlay: string | null
  readonly editComposite: string | null
}

/** As stored: each field may be missing or hold anything. */
type Unchecked<T> = { readonly [Key in keyof T]?: unknown }

export function readImageStudioDraft(userId: string): {
  text: (Unchecked<ImageStudioDraft> & { readonly prompt: string }) | null
  images: Unchecked<ImageStudioDraftImages> | null
} {
  if (!userId) return { text: null, images: null }
  const text = recordIn(unfinishedStorage, imageDraftKey(userId))
  return {
    text: typeof text?.prompt === 'string' ? { ...text, prompt: text.prompt } : null,
    images: recordIn(tabStorage, imageDraftImagesKey(userId)),
  }
}

export const hasImageDraft = (userId: string): boolean =>
  unfinishedStorage.get(imageDraftKey(userId)) !== null

/** A picture may still be on its way into the form when its user signs out. */
const mayWrite = (userId: string) => userId !== '' && acceptsLocalData(userId)

export function writeImageDraftText(userId: string, draft: ImageStudioDraft | null): void {
  if (!mayWrite(userId)) return
  if (draft) unfinishedStorage.setJson(imageDraftKey(userId), draft)
  else unfinishedStorage.remove(imageDraftKey(userId))
}

export function writeImageDraftImages(userId: string, images: ImageStudioDraftImages | null): void {
  if (!mayWrite(userId)) return
  // Older pictures must not come back beside a newer text.
  if (!images || !tabStorage.setJson(imageDraftImagesKey(userId), images)) {
    tabStorage.remove(imageDraftImagesKey(userId))
  }
}

export function clearImageDraft(userId: string): void {
  writeImageDraftText(userId, null)
  writeImageDraftImages(userId, null)
}

/** Removes the draft unless something else has been written since this prompt was sent. */
export function clearSentImageDraft(userId: string, sentPrompt: string): void {
  const { text } = readImageStudioDraft(userId)
  if (!text || text.prompt.trim() === sentPrompt.trim()) clearImageDraft(userId)
}

function recordIn(storage: SafeStorage, key: string): Readonly<Record<string, unknown>> | null {
  const stored = storage.getJson(key)
  return isRecord(stored) ? stored : null
}
