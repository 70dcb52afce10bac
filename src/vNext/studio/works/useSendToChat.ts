import { useState } from 'react'
import type { Conversation } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { setChatHandoff } from '../../core/flags/handoffs'
import { onlyReading } from '../../shell/kit/data/doubt'
import { useAction } from '../../shell/kit/data/useAction'
import { compressImageToDataUrl } from '../../shell/kit/device/compressImage'
import { navigateTo } from '../../shell/kit/routing/route'
import { NEW_CONVERSATION } from '../shared/ConversationPickerSheet'

interface Parcel {
  readonly src: string
  /** Null for a new one. */
  readonly conversation: Conversation | null
}

/** Takes a picture along into the composer of a conversation that the user picks. */
export function useSendToChat() {
  const userId = useSession().user?.id
  const [src, choose] = useState<string | null>(null)
  const send = useAction({
    send: ({ src }: Parcel) => onlyReading(readPicture(src)),
    targetOf: ({ conversation }) => conversation?.id ?? NEW_CONVERSATION,
    onDone: (dataUrl, { conversation }) => {
      if (!userId) return
      setChatHandoff(userId, { conversation, images: [{ dataUrl }] })
      choose(null)
      navigateTo('/chat')
    },
    scope: src,
  })
  return {
    /** Opens the choice of a conversation for this picture. */
    choose,
    picker: {
      open: src !== null,
      busyId: send.busyTarget,
      onClose: () => choose(null),
      onPick: (conversation: Conversation | null) => src && send.run({ src, conversation }),
    },
  }
}

async function readPicture(src: string): Promise<string> {
  const blob = await (await fetch(src)).blob()
  return compressImageToDataUrl(blob.type ? blob : new Blob([blob], { type: 'image/png' }))
}
