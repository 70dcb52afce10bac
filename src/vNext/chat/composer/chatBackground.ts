import { createStore, type StoreApi } from 'zustand/vanilla'
import { isApiError } from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { acceptsLocalData } from '../../core/storage/caches'
import { chatBackgroundKey } from '../../core/storage/keys'
import { deviceStorage } from '../../core/storage/safe'
import { compressImageToDataUrl } from '../../shell/kit/device/compressImage'
import { removeChatBackground } from '../rules/conversationRules'
import { backgroundDecision, classifyOrigin } from './composerSlots'
import type { Composer } from './createComposer'

/** The user's picture behind the messages of one conversation, kept on this device. */
export interface ChatBackground {
  readonly store: StoreApi<{ readonly url: string | null }>
  open(userId: string | null): () => void
  pick(file: File): Promise<void>
  remove(): void
}

export function createChatBackground(composer: Composer): ChatBackground {
  const { chat, toast, memory } = composer
  const store = createStore<{ readonly url: string | null }>(() => ({ url: null }))
  // Kept beside the composers, it also survives a first message that failed.
  const { slots, newChatBackgrounds: ofNewChats } = memory
  let conversationId: string | null = null
  let userId: string | null = null

  const show = (url: string | null) => store.setState({ url })
  const write = (id: string, url: string): boolean =>
    userId !== null && acceptsLocalData(userId) && deviceStorage.set(chatBackgroundKey(userId, id), url)
  const openId = () => chat.store.getState().conversation?.id ?? null

  function follow(): void {
    const id = openId()
    if (id === conversationId) return
    const isMadeHere = conversationId === null && id !== null
    conversationId = id
    const held = ofNewChats.get(composer.origin().key) ?? null
    if (id === null) show(held)
    else if (isMadeHere && held) {
      if (!write(id, held)) toast(translate('图片过大，未能保存到本机'))
      show(held)
    } else show(userId && deviceStorage.get(chatBackgroundKey(userId, id)))
  }

  return {
    store,
    open(nextUserId) {
      userId = nextUserId
      conversationId = openId()
      const stored = userId && conversationId && deviceStorage.get(chatBackgroundKey(userId, conversationId))
      show(stored || (ofNewChats.get(composer.origin().key) ?? null))
      return chat.store.subscribe(follow)
    },

    async pick(file) {
      const started = composer.origin()
      try {
        const url = await compressImageToDataUrl(file)
        const current = composer.origin()
        const { action, conversationId: id } = backgroundDecision(started, current, slots)
        if (action === 'drop') {
          if (classifyOrigin(started, current) === 'discard') return
          return toast(translate('背景未设置：处理期间已离开发起时的新对话'))
        }
        if (id === null) ofNewChats.set(started.key, url)
        else {
          ofNewChats.delete(started.key)
          if (!write(id, url)) return toast(translate('图片过大，无法保存到本机'))
        }
        if (action === 'apply') show(url)
        else toast(translate('背景已设置到发起时的对话'))
      } catch (error) {
        if (classifyOrigin(started, composer.origin()) !== 'current') return
        const hasMessage = isApiError(error) || error instanceof Error
        toast(hasMessage ? error.message : translate('图片处理失败，请重试'))
      }
    },

    remove() {
      ofNewChats.delete(composer.origin().key)
      if (conversationId) removeChatBackground(userId, conversationId)
      show(null)
    },
  }
}
