import { useCallback, useRef, useState } from 'react'
import type { Conversation } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { setChatHandoff } from '../../core/flags/handoffs'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { compressImageToDataUrl } from '../../shell/kit/device/compressImage'
import { navigateTo } from '../../shell/kit/routing/route'
import { useToast } from '../../shell/kit/ui'
import { NEW_CONVERSATION } from '../shared/ConversationPickerSheet'

/** Takes a picture along into the composer of a conversation that the user picks. */
export function useSendToChat() {
  const { t } = useI18n()
  const toast = useToast()
  const userId = useSession().user?.id
  const [src, setSrc] = useState<string | null>(null)
  const [busyId, setBusyId] = useState<string | null>(null)
  const wanted = useRef<string | null>(null)

  const choose = useCallback((picture: string | null) => {
    wanted.current = picture
    setSrc(picture)
  }, [])

  const send = async (conversation: Conversation | null) => {
    if (!userId || !src || busyId !== null) return
    setBusyId(conversation?.id ?? NEW_CONVERSATION)
    try {
      const blob = await (await fetch(src)).blob()
      const picture = blob.type ? blob : new Blob([blob], { type: 'image/png' })
      const dataUrl = await compressImageToDataUrl(picture)
      if (wanted.current !== src) return
      setChatHandoff(userId, { conversation, images: [{ dataUrl }] })
      choose(null)
      navigateTo('/chat')
    } catch (error) {
      toast(error instanceof Error ? error.message : t('图片处理失败，请重试'))
    } finally {
      setBusyId(null)
    }
  }

  return {
    /** Opens the choice of a conversation for this picture. */
    choose,
    picker: {
      open: src !== null,
      busyId,
      onClose: () => choose(null),
      onPick: (conversation: Conversation | null) => void send(conversation),
    },
  }
}
