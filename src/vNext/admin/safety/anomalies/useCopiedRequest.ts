import { useMemo, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useBriefly } from '../../../shell/kit/data/useBriefly'
import { useLatest } from '../../../shell/kit/data/useLatest'
import { copyToClipboard } from '../../../shell/kit/device/clipboard'
import { useToast } from '../../../shell/kit/ui'

const COPIED_MS = 2000

/** Copies the ids of requests, and knows for a moment which was the last one. */
export function useCopiedRequest() {
  const { t } = useI18n()
  const toast = useToast()
  const [lastId, setLastId] = useState('')
  const [isFresh, showFresh] = useBriefly(COPIED_MS)
  const tell = useLatest({ t, toast, showFresh })
  const id = isFresh ? lastId : null

  return useMemo(
    () => ({
      id,
      copy: async (id: string) => {
        const isCopied = await copyToClipboard(id)
        const { t, toast, showFresh } = tell.current
        if (!isCopied) return toast(t('复制失败，请手动选中复制'))
        setLastId(id)
        showFresh()
        toast(t('已复制请求 ID'))
      },
    }),
    [id, tell],
  )
}
