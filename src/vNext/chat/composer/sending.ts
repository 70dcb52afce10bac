import type { AttachmentFile } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import { waitMs } from '../../shell/kit/device/timing'
import { MAX_ATTACHED_IMAGES, MAX_FILES_PER_MESSAGE } from '../attachments/documentKind'
import { isEditingImages, NEEDS_VISION, takesImages } from '../rules/activeModel'
import type { ComposerState } from './composerMemory'
import type { ComposerShelf } from './composerShelf'
import { classifyOrigin } from './composerSlots'
import {
  type ComposerDoc,
  docCount,
  hasAttachments,
  imageCount,
  isComposerBusy,
  putBack,
  retryTarget,
  type Taken,
} from './composerState'

const UPLOAD_WAIT_MS = 8000

export interface Sending {
  /** Sends the draft, or the text of a chip, with everything attached. */
  submit(text: string): Promise<void>
  /** The source file of a document on its way to the server; a send waits for it for a while. */
  trackUpload(docId: string, upload: Promise<string | null>): void
}

export function createSending(shelf: ComposerShelf): Sending {
  const { chat, toast } = shelf
  const uploads = new Map<string, Promise<string | null>>()
  const uploaded = new Map<string, string>()

  function trackUpload(docId: string, upload: Promise<string | null>): void {
    uploads.set(docId, upload)
    void upload.then(docFileId => {
      uploads.delete(docId)
      if (docFileId) uploaded.set(docId, docFileId)
    })
  }

  async function uploadsOf(docs: readonly ComposerDoc[]): Promise<void> {
    const running = docs.flatMap(doc => (doc.docFileId ? [] : (uploads.get(doc.id) ?? [])))
    if (running.length > 0) await Promise.race([Promise.all(running), waitMs(UPLOAD_WAIT_MS)])
  }

  const withUploads = (taken: Taken): Taken => ({
    ...taken,
    docs: taken.docs.map(doc => {
      const docFileId = doc.docFileId ?? uploaded.get(doc.id)
      return docFileId ? { ...doc, docFileId } : doc
    }),
  })

  async function submit(text: string): Promise<void> {
    const chatState = chat.store.getState()
    const state = shelf.store.getState()
    if (chatState.conversation?.roleplayFrozenAt) {
      return toast(translate('该会话因多次触碰内容边界已被暂停，你可以开启新的对话'))
    }
    if (state.voiceTranscribing) return toast(translate('正在把语音转成文字，请稍候'))
    if (!isReadyToSend(text, state) || chatState.phase !== 'idle' || chatState.loading) return
    if (isEditingImages(chatState) && docCount(state) > 0) {
      return toast(translate('改图模型不支持文件附件，请先移除文件或切换对话模型'))
    }

    // Questions that came back together may hold more than one message takes.
    if (imageCount(state) > MAX_ATTACHED_IMAGES) {
      return toast(translate('每条消息最多发送 {n} 张图片', { n: MAX_ATTACHED_IMAGES }))
    }
    if (docCount(state) > MAX_FILES_PER_MESSAGE) {
      return toast(translate('每条消息最多 {n} 个文件或链接', { n: MAX_FILES_PER_MESSAGE }))
    }

    // Another model may have been chosen since they were attached.
    if (imageCount(state) > 0 && !takesImages(chatState)) return toast(translate(NEEDS_VISION))

    const started = shelf.origin()
    const { draft, attachments, docs, webSearch, retryDraft } = state
    // A chip sends its own text; what the user has typed stays in the box.
    const typed = text === draft ? '' : draft
    // Answered or deleted since, a failed question cannot be asked again in its place. The next press sends it anew.
    const hasPlace = chatState.items.some(
      ({ serverId, status }) => serverId === retryDraft?.messageId && status === 'failed',
    )
    const taken: Taken = {
      draft: typed.trim() ? typed : text,
      attachments,
      docs,
      retryDraft: hasPlace ? retryDraft : null,
    }
    shelf.store.setState({
      handingOver: true,
      effortStreak: chatState.settings.reasoningEffort === 'default' ? 0 : state.effortStreak + 1,
      searchStreak: webSearch === 'on' ? state.searchStreak + 1 : 0,
      sends: state.sends + 1,
    })
    chat.actions.sendWaitingChanged(true)
    const restore = () => void shelf.applyOrStash(started, since => putBack(since, withUploads(taken)))
    try {
      await uploadsOf(docs)
      // The composer still holds everything, and the next page may have changed or sent it.
      if (!shelf.isOpen()) return
      if (classifyOrigin(started, shelf.origin()) !== 'current') return restore()

      // From here on the chat keeps it, whatever becomes of the line or the page.
      shelf.store.setState({ draft: typed, attachments: [], docs: [], retryDraft: null })
      const outcome = await chat.actions.send(
        text,
        attachments.map(({ dataUrl }) => ({ dataUrl })),
        withUploads(taken).docs.map(toAttachmentFile),
        webSearch,
        retryTarget(retryDraft),
      )
      if (outcome === 'restore_composer') restore()
    } catch {
      // The chat has said what went wrong; here only the message counts.
      restore()
    } finally {
      // A page that was left has nothing to say about the next one's message.
      if (shelf.isOpen()) {
        shelf.store.setState({ handingOver: false })
        if (classifyOrigin(started, shelf.origin()) !== 'discard') shelf.follow()
      }
      chat.actions.sendWaitingChanged(false)
    }
  }

  return { submit, trackUpload }
}

/** Whether there is something to send and nothing that it would leave behind. */
export const isReadyToSend = (text: string, state: ComposerState): boolean =>
  (text.trim() !== '' || hasAttachments(state)) && !state.handingOver && !isComposerBusy(state)

function toAttachmentFile({ name, type, text, kind, url, docFileId }: ComposerDoc): AttachmentFile {
  return { name, type, text, ...(kind === 'link' && url && { url }), ...(docFileId && { docFileId }) }
}
