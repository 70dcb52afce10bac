import { useState } from 'react'
import type { GalleryImage, VideoItem } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { serverNow } from '../../../core/serverClock'
import { answerOf } from '../../../shell/kit/data/lostAnswer'
import { type Action, useAction } from '../../../shell/kit/data/useAction'
import { reportSave } from '../../../shell/kit/device/saveOutcome'
import { useToast } from '../../../shell/kit/ui'
import { removeWork } from '../../works/removeWork'
import { relayTtlState } from '../../works/retention'
import { saveVideoToDevice } from '../saving/saveVideoToDevice'
import { type OwnFirst, useOwnFirst } from '../useOwnFirst'

export interface VideoWorks {
  readonly list: OwnFirst<VideoItem>
  readonly sync: Action<VideoItem>
  readonly save: Action<VideoItem>
  readonly remove: Action<VideoItem>
  /** The work that the next press removes. */
  readonly armedId: string | null
  readonly arm: (id: string | null) => void
}

/** The finished videos that the backend keeps for a while, and what can be done with them. */
export function useVideoWorks(): VideoWorks {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const list = useOwnFirst<VideoItem>((api, cursor) => api.videos.list({ cursor }))
  const [armedId, arm] = useState<string | null>(null)

  const targetOf = ({ id }: VideoItem) => id
  const sync = useAction({
    send: ({ id }: VideoItem) =>
      answerOf<GalleryImage | VideoItem>(api.images.sync(id), async () => {
        const { items } = await api.videos.list()
        return items.find(work => work.id === id && work.syncedAt !== null)
      }),
    isRepeatable: true,
    targetOf,
    onDone: (synced, work) => {
      list.replace({ ...work, ...synced, kind: 'video' })
      toast(t('已同步，云端保留 72 小时，请在其他设备及时取回'))
    },
  })
  const save = useAction({
    send: (work: VideoItem) => {
      const saved = saveVideoToDevice({
        request: api.images.contentRequest(work.id),
        refreshedRequest: () => api.images.refreshedContentRequest(work.id),
        openContent: () => api.images.openContent(work.id),
        cloud: relayTtlState(work, serverNow()),
      })
      return reportSave(toast, saved)
    },
    targetOf,
  })
  const remove = useAction({
    send: ({ id }: VideoItem) => removeWork(api, id),
    isRepeatable: true,
    targetOf,
    onDone: (_, { id }) => {
      list.remove(id)
      arm(null)
      toast(t('已从云端移除'))
    },
  })
  return { list, sync, save, remove, armedId, arm }
}
