import { type DependencyList, useCallback, useEffect, useState } from 'react'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import { useApi } from '../../../core/contexts'
import { imageExtForMime } from './blobs'
import { createMediaUrl, releaseMediaUrl } from './mediaUrl'

interface BlobSource {
  readonly src: string | null
  readonly ext: string
  readonly failed: boolean
}

export interface RetryableSource extends BlobSource {
  readonly retry: () => void
}

const NOTHING_LOADED: BlobSource = { src: null, ext: 'png', failed: false }

/** An address for a picture that only a signed-in request may fetch; it is given back when no longer shown. */
export function useApiBlobUrl(
  load: (api: QichuanApi) => Promise<Blob>,
  deps: DependencyList,
  { enabled = true }: { enabled?: boolean } = {},
): RetryableSource {
  const api = useApi()
  const [source, setSource] = useState(NOTHING_LOADED)
  const [attempt, setAttempt] = useState(0)
  const retry = useCallback(() => setAttempt(count => count + 1), [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names what its loader depends on
  useEffect(() => {
    if (!enabled) return
    let isCurrent = true
    let url: string | null = null
    setSource(NOTHING_LOADED)
    const show = async () => {
      const blob = await load(api)
      if (!isCurrent) return
      const made = await createMediaUrl(blob)
      if (isCurrent) {
        url = made
        setSource({ src: url, ext: imageExtForMime(blob.type), failed: false })
      } else releaseMediaUrl(made)
    }
    show().catch(() => {
      if (isCurrent) setSource({ ...NOTHING_LOADED, failed: true })
    })
    return () => {
      isCurrent = false
      if (url) releaseMediaUrl(url)
    }
  }, [api, enabled, attempt, ...deps])

  return { ...source, retry }
}

/** A stored picture of a conversation. The demo draws its pictures into the address itself. */
export function useImageSource(imageId: string, url: string): RetryableSource {
  const isInline = url.startsWith('data:')
  const loaded = useApiBlobUrl(api => api.images.content(imageId), [imageId, url], { enabled: !isInline })
  return isInline ? { src: url, ext: 'svg', failed: false, retry: () => {} } : loaded
}
