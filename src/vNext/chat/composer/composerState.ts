import type { AttachmentFile, FileDescriptor, ImageRef, OutgoingImage } from '../../core/api/types'
import type { RetryTarget, WebSearchMode } from '../state/chatState'

export interface ComposerImage extends OutgoingImage {
  readonly id: string
}

export interface ComposerDoc extends AttachmentFile {
  readonly id: string
  readonly kind: 'file' | 'link'
  readonly chars: number
}

interface Kept<T> {
  readonly item: T
  /** Its position in the failed question. */
  readonly index: number
}

/** A failed question in the composer, with what it keeps of its own attachments. */
export interface RetryDraft {
  readonly messageId: string
  readonly expectedRequestId: string
  readonly images: readonly Kept<ImageRef | OutgoingImage>[]
  readonly files: readonly Kept<FileDescriptor>[]
}

/** Work in progress, and the link row. */
export interface ComposerBusyState {
  readonly pendingImages: number
  readonly pendingDocs: number
  readonly linkBusy: boolean
  readonly linkOpen: boolean
  readonly linkUrl: string
  readonly voiceTranscribing: boolean
}

/** All that a composer holds for its conversation, also while another one is open. */
export interface ComposerSnapshot extends ComposerBusyState {
  readonly draft: string
  readonly attachments: readonly ComposerImage[]
  readonly docs: readonly ComposerDoc[]
  readonly webSearch: WebSearchMode
  readonly retryDraft: RetryDraft | null
}

export const emptyComposerBusy = (): ComposerBusyState => ({
  pendingImages: 0,
  pendingDocs: 0,
  linkBusy: false,
  linkOpen: false,
  linkUrl: '',
  voiceTranscribing: false,
})

export const EMPTY_SNAPSHOT: ComposerSnapshot = {
  draft: '',
  attachments: [],
  docs: [],
  webSearch: 'auto',
  retryDraft: null,
  ...emptyComposerBusy(),
}

/** A send would leave behind what is still being read. */
export const isComposerBusy = (state: ComposerBusyState): boolean =>
  state.pendingImages > 0 || state.pendingDocs > 0 || state.linkBusy || state.voiceTranscribing

export const imageCount = ({ attachments, retryDraft }: ComposerSnapshot): number =>
  attachments.length + (retryDraft?.images.length ?? 0)

export const docCount = ({ docs, retryDraft }: ComposerSnapshot): number =>
  docs.length + (retryDraft?.files.length ?? 0)

export const hasAttachments = (state: ComposerSnapshot): boolean => imageCount(state) + docCount(state) > 0

/** Whether replacing the composer's content would lose something. */
export const holdsInput = (state: ComposerSnapshot): boolean =>
  state.draft.trim() !== '' ||
  state.attachments.length > 0 ||
  state.docs.length > 0 ||
  state.retryDraft !== null

export const attachedChars = ({ docs, retryDraft }: ComposerSnapshot): number =>
  docs.reduce((sum, doc) => sum + doc.text.length, 0) +
  (retryDraft?.files.reduce((sum, { item }) => sum + item.chars, 0) ?? 0)

export function appendImagesCapped(
  list: readonly ComposerImage[],
  added: readonly ComposerImage[],
  max: number,
): readonly ComposerImage[] {
  return added.length === 0 || list.length >= max ? list : [...list, ...added].slice(0, max)
}

/** Adds what fits; a text that is too long is left out, and the next ones still get their chance. */
export function appendDocsCapped(
  list: readonly ComposerDoc[],
  added: readonly ComposerDoc[],
  maxCount: number,
  maxChars: number,
): readonly ComposerDoc[] {
  const result = [...list]
  let chars = list.reduce((sum, doc) => sum + doc.text.length, 0)
  for (const doc of added) {
    if (result.length >= maxCount) break
    if (chars + doc.text.length > maxChars) continue
    result.push(doc)
    chars += doc.text.length
  }
  return result.length > list.length ? result : list
}

/** Speech goes on in the same line. */
export const appendToDraft = (draft: string, text: string): string =>
  draft.trim() ? `${draft.trimEnd()} ${text}` : text

/** Quotes, commands and handed-over texts begin on a line of their own. */
export const appendLineToDraft = (draft: string, text: string): string =>
  draft.trim() ? `${draft.replace(/[\r\n]+$/, '')}\n${text}` : text

export const adjustCount = (count: number, delta: number): number => Math.max(0, count + delta)

export function retryTarget(retryDraft: RetryDraft | null): RetryTarget | null {
  if (!retryDraft) return null
  const { messageId, expectedRequestId, images, files } = retryDraft
  return {
    messageId,
    expectedRequestId,
    imageIndexes: images.map(({ index }) => index),
    fileIndexes: files.map(({ index }) => index),
  }
}

/** What a message takes along. */
export type Taken = Pick<ComposerSnapshot, 'draft' | 'attachments' | 'docs' | 'retryDraft'> &
  Partial<Pick<ComposerSnapshot, 'webSearch'>>

/** Gives a refused message back, before anything that reached the composer in the meantime. */
export function putBack(since: ComposerSnapshot, taken: Taken): ComposerSnapshot {
  const isNew = <T extends { id: string }>(held: readonly T[]) => {
    const ids = new Set(held.map(({ id }) => id))
    return ({ id }: T) => !ids.has(id)
  }
  return {
    ...since,
    webSearch: taken.webSearch ?? since.webSearch,
    retryDraft: taken.retryDraft ?? since.retryDraft,
    draft:
      since.draft && since.draft !== taken.draft ? appendLineToDraft(taken.draft, since.draft) : taken.draft,
    attachments: [...taken.attachments, ...since.attachments.filter(isNew(taken.attachments))],
    docs: [...taken.docs, ...since.docs.filter(isNew(taken.docs))],
  }
}

/** Takes away what came back, unless it was changed: then it is another question. */
export function letGo(held: ComposerSnapshot, taken: Taken): ComposerSnapshot {
  const attachments = held.attachments.filter(
    ({ dataUrl }) => !taken.attachments.some(other => other.dataUrl === dataUrl),
  )
  const docs = held.docs.filter(({ text }) => !taken.docs.some(other => other.text === text))
  const isWhole =
    held.attachments.length - attachments.length === taken.attachments.length &&
    held.docs.length - docs.length === taken.docs.length
  const isAlone = held.draft.trim() === taken.draft
  const [lines, own] = [`\n${held.draft}\n`, `\n${taken.draft}\n`]
  const isSame = isAlone ? attachments.length + docs.length === 0 : taken.draft === '' || lines.includes(own)
  if (!isWhole || !isSame) return held
  const draft = taken.draft === '' ? held.draft : lines.replace(own, () => '\n').trim()
  return { ...held, draft, attachments, docs, retryDraft: isAlone ? null : held.retryDraft }
}

interface Steps<T> {
  readonly sameAccount: () => boolean
  readonly step: (item: T) => Promise<void>
  readonly onError: (item: T, error: unknown) => void
  readonly onSettled: (item: T) => void
}

/** One after another, so that a pick of large files never fills the memory; a change of user ends it. */
export async function runStepsWhileSameAccount<T>(items: readonly T[], steps: Steps<T>): Promise<void> {
  const { sameAccount, step, onError, onSettled } = steps
  for (const item of items) {
    if (!sameAccount()) return
    try {
      await step(item)
    } catch (error) {
      if (!sameAccount()) return
      onError(item, error)
    } finally {
      onSettled(item)
    }
  }
}
