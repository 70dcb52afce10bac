import type { AttachmentFile, DocUploadInput, OutgoingImage } from '../../core/api/types'
import { isApiError, toApiError } from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { randomUuid, sha256Fingerprint } from '../../core/idempotency'
import { answerOf, createKeyedWrite } from '../../shell/kit/data/lostAnswer'
import { fileToBase64 } from '../../shell/kit/device/blobs'
import { compressImageToDataUrl } from '../../shell/kit/device/compressImage'
import {
  canUploadDocumentFile,
  MAX_ATTACHED_IMAGES,
  MAX_ATTACHED_TEXT_CHARS,
  MAX_FILES_PER_MESSAGE,
  shortFileName,
} from '../attachments/documentKind'
import { truncateExtractedText } from '../attachments/extractedText'
import { readAttachmentFile } from '../attachments/readAttachmentFile'
import { NEEDS_VISION, takesImages } from '../rules/activeModel'
import type { ComposerOrigin } from './composerSlots'
import {
  adjustCount,
  appendDocsCapped,
  appendImagesCapped,
  attachedChars,
  type ComposerDoc,
  type ComposerSnapshot,
  docCount,
  imageCount,
  runStepsWhileSameAccount,
} from './composerState'
import type { Composer } from './createComposer'

const messageOf = (error: unknown, fallback: string): string =>
  isApiError(error) || error instanceof Error ? error.message : translate(fallback)

/** The files that still fit, with a word about the others. */
function takeWhatFits(
  { toast }: Composer,
  files: readonly File[],
  room: number,
  { max, full, cut }: { max: number; full: string; cut: string },
): readonly File[] {
  if (room <= 0) toast(translate(full, { n: max }))
  else if (files.length > room) toast(translate(cut, { n: max }))
  return files.slice(0, Math.max(0, room))
}

export async function addImageFiles(composer: Composer, picked: readonly File[]): Promise<void> {
  const { chat, store, toast } = composer
  const started = composer.origin()
  if (picked.length === 0 || !started.userId) return
  if (!takesImages(chat.store.getState())) return toast(translate(NEEDS_VISION))
  const state = store.getState()
  const files = takeWhatFits(
    composer,
    picked,
    MAX_ATTACHED_IMAGES - imageCount(state) - state.pendingImages,
    {
      max: MAX_ATTACHED_IMAGES,
      full: '每条消息最多发送 {n} 张图片',
      cut: '每条消息最多发送 {n} 张图片，多出的已忽略',
    },
  )
  const countPending = (delta: number) =>
    composer.applyOrStash(started, held => ({
      ...held,
      pendingImages: adjustCount(held.pendingImages, delta),
    }))

  countPending(files.length)
  let elsewhere = 0
  await runStepsWhileSameAccount(files, {
    sameAccount: () => composer.isSameAccount(started),
    step: async file => {
      const image = { id: randomUuid(), dataUrl: await compressImageToDataUrl(file) }
      const place = composer.applyOrStash(started, held => ({
        ...held,
        attachments: appendImagesCapped(held.attachments, [image], MAX_ATTACHED_IMAGES),
      }))
      if (place === 'stash') elsewhere += 1
    },
    onError: (_file, error) => toast(messageOf(error, '图片处理失败，请重试')),
    onSettled: () => countPending(-1),
  })
  if (elsewhere > 0) {
    toast(translate('{n} 张图片已处理完成，放回了发起时的对话', { n: elsewhere }))
  }
}

/** Pictures that another page hands to the chat. */
export function addReadyImages(composer: Composer, images: readonly OutgoingImage[]): void {
  const { chat, store, toast } = composer
  const held = store.getState()
  const max = MAX_ATTACHED_IMAGES - (held.retryDraft?.images.length ?? 0) - held.pendingImages
  const added = images.map(({ dataUrl }) => ({ id: randomUuid(), dataUrl }))
  store.setState({ attachments: appendImagesCapped(held.attachments, added, max) })
  if (held.attachments.length + added.length > max) {
    toast(translate('每条消息最多 {n} 张图片，多出的已忽略', { n: MAX_ATTACHED_IMAGES }))
  }
  if (!takesImages(chat.store.getState())) {
    toast(translate('图片已放入输入框；当前模型不支持图片，请切换带视觉或「改图」标的模型'))
  }
}

/** Places left beside what is attached, and what is still being read. */
const roomForDocs = (state: ComposerSnapshot): number =>
  MAX_FILES_PER_MESSAGE - docCount(state) - state.pendingDocs - Number(state.linkBusy)

export async function addDocumentFiles(composer: Composer, picked: readonly File[]): Promise<void> {
  const { store, toast } = composer
  const started = composer.origin()
  if (picked.length === 0) return
  const files = takeWhatFits(composer, picked, roomForDocs(store.getState()), {
    max: MAX_FILES_PER_MESSAGE,
    full: '每条消息最多 {n} 个文件或链接',
    cut: '每条消息最多 {n} 个文件或链接，多出的已忽略',
  })
  if (!started.userId) return
  const countPending = (delta: number) =>
    composer.applyOrStash(started, held => ({ ...held, pendingDocs: adjustCount(held.pendingDocs, delta) }))

  countPending(files.length)
  let elsewhere = 0
  await runStepsWhileSameAccount(files, {
    sameAccount: () => composer.isSameAccount(started),
    step: async file => {
      const read = await readAttachmentFile(file)
      if (!composer.isSameAccount(started)) return
      const doc: ComposerDoc = { ...read, id: randomUuid(), kind: 'file', chars: read.text.length }
      const { place, isAdded } = addDoc(composer, started, doc)
      if (!isAdded) return toast(translate('文件内容合计已超上限，这个文件未添加'))
      if (place === 'stash') elsewhere += 1
      if (canUploadDocumentFile(file.name, file.size)) {
        composer.trackUpload(doc.id, uploadSource(composer, started, file, doc))
      }
    },
    onError: (_file, error) => toast(messageOf(error, '读取文件失败，请重试')),
    onSettled: () => countPending(-1),
  })
  if (elsewhere > 0) toast(translate('{n} 个文件已读取完成，放回了发起时的对话', { n: elsewhere }))
}

function addDoc(composer: Composer, started: ComposerOrigin, doc: ComposerDoc) {
  let isAdded = false
  const place = composer.applyOrStash(started, held => {
    const keptChars = attachedChars({ ...held, docs: [] })
    const keptCount = docCount({ ...held, docs: [] })
    const docs = appendDocsCapped(
      held.docs,
      [doc],
      MAX_FILES_PER_MESSAGE - keptCount,
      MAX_ATTACHED_TEXT_CHARS - keptChars,
    )
    isAdded = docs !== held.docs
    return { ...held, docs }
  })
  return { place, isAdded }
}

// By content: picked again after a lost answer, the file is not stored twice.
const uploadOnce = createKeyedWrite('doc-upload')

/** Sends the document itself, so that answers can be written back into it; answers its id on the server. */
async function uploadSource(
  composer: Composer,
  started: ComposerOrigin,
  file: File,
  doc: AttachmentFile & { readonly id: string },
): Promise<string | null> {
  try {
    const body: DocUploadInput = {
      name: file.name,
      ...(file.type && { mime: file.type }),
      dataBase64: await fileToBase64(file),
      extractedText: doc.text,
    }
    const { id: docFileId } = await uploadOnce(await sha256Fingerprint(JSON.stringify(body)), key => {
      const send = () => composer.api.docs.upload(body, key)
      // Nothing but the answer names the file: where it was lost, it is asked for once more.
      return answerOf(send(), send)
    })
    composer.applyOrStash(started, held => ({
      ...held,
      docs: held.docs.map(other => (other.id === doc.id ? { ...other, docFileId } : other)),
    }))
    return docFileId
  } catch {
    if (composer.isSameAccount(started)) {
      const text = '「{name}」原件上传失败：发送后「保留原样式修改 / 分段修改整篇」按钮将不可用'
      composer.toast(translate(text, { name: shortFileName(file.name) }))
    }
    return null
  }
}

/** People write "example.com/news"; an address needs its scheme. */
const withScheme = (address: string): string =>
  /^[\p{L}\p{N}-]+(\.[\p{L}\p{N}-]+)+([:/?#]|$)/u.test(address) ? `https://${address}` : address

export async function addLinkFromUrl(composer: Composer): Promise<void> {
  const { api, store, toast } = composer
  const state = store.getState()
  const address = withScheme(state.linkUrl.trim())
  if (!address || state.linkBusy) return
  if (roomForDocs(state) <= 0) {
    return toast(translate('每条消息最多 {n} 个文件或链接', { n: MAX_FILES_PER_MESSAGE }))
  }
  const started = composer.origin()
  store.setState({ linkBusy: true })
  try {
    const { title, url, text: page } = await api.tools.fetchUrl(address)
    // The backend takes no more of one page than of one file.
    const text = truncateExtractedText(page)
    const doc: ComposerDoc = {
      id: randomUuid(),
      kind: 'link',
      name: title || url,
      type: 'link',
      text,
      chars: text.length,
      url,
    }
    const { place, isAdded } = addDoc(composer, started, doc)
    if (!isAdded) {
      if (place !== 'discard') toast(translate('文件内容合计已超上限，这个链接未添加'))
      return
    }
    composer.applyOrStash(started, held => ({ ...held, linkOpen: false, linkUrl: '' }))
    if (place === 'stash') toast(translate('网页已读取完成，放回了发起时的对话'))
  } catch (error) {
    const isInSight = composer.origin().key === started.key && composer.isSameAccount(started)
    if (isInSight) toast(toApiError(error).message)
  } finally {
    composer.applyOrStash(started, held => ({ ...held, linkBusy: false }))
  }
}
