import { useState } from 'react'
import type { AdminVideoSample } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { wasAnswered } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { useToast } from '../../../shell/kit/ui'

interface PublishingOptions {
  readonly onChanged: (sample: AdminVideoSample) => void
  /** What the page shows may be out of date. */
  readonly onFailed: () => void
}

/** Puts samples into the gallery and takes them out, one at a time; the latter is asked about first. */
export function usePublishing({ onChanged, onFailed }: PublishingOptions) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const [leaving, setLeaving] = useState<AdminVideoSample | null>(null)

  const turn = useAction({
    send: ({ id, status }: AdminVideoSample) =>
      admin.updateVideoSample(id, { status: status === 'published' ? 'hidden' : 'published' }),
    onDone: (changed, { title, status }) => {
      toast(
        status === 'published'
          ? t('「{title}」已下架，用户端不再陈列', { title })
          : t('「{title}」已上架，用户端样品画廊可以看到了', { title }),
      )
      onChanged(changed)
    },
    onFail: (error, { status }) => {
      // It may have changed all the same, and its message says so.
      if (!wasAnswered(error)) return
      const { code, message: reason } = error
      if (code === 'SAMPLE_MISSING_VIDEO') toast(t('这条样品还没有成片，先在「编辑」里上传成片再上架'))
      else toast(t(status === 'published' ? '下架失败：{reason}' : '上架失败：{reason}', { reason }))
      onFailed()
      return true
    },
  })

  return {
    isBusy: turn.busy,
    press: (sample: AdminVideoSample) => {
      if (turn.busy) return
      if (sample.status === 'published') setLeaving(sample)
      else if (sample.videoMime) turn.run(sample)
      else toast(t('这条还没有成片：点「编辑」上传成片后才能上架'))
    },
    leaving,
    keep: () => setLeaving(null),
    takeOut: () => {
      setLeaving(null)
      if (leaving) turn.run(leaving)
    },
  }
}
