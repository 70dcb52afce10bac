import type { QichuanApi } from '../../core/api/QichuanApi'
import { type RetryableSource, useApiBlobUrl } from '../../shell/kit/device/useApiBlobUrl'

const noop = () => {}

interface MediaSourceOptions {
  /** False while it is out of sight: nothing is fetched, and what was fetched is given back. */
  readonly enabled?: boolean
}

/**
 * What a picture or a film is shown from: a data address as it is, anything else fetched with the user's
 * session. Without an address it has failed. `load` must depend on `url` alone.
 */
export function useMediaSource(
  url: string | null | undefined,
  load: (api: QichuanApi) => Promise<Blob>,
  { enabled = true }: MediaSourceOptions = {},
): RetryableSource {
  const isInline = url?.startsWith('data:') ?? false
  const isFetched = enabled && Boolean(url) && !isInline
  const fetched = useApiBlobUrl(load, [url], { enabled: isFetched })
  if (!url) return { src: null, ext: 'png', failed: true, retry: noop }
  if (isInline) return { src: url, ext: 'svg', failed: false, retry: noop }
  return isFetched ? fetched : { ...fetched, src: null, failed: false }
}

/** A work of the relay box: pictures and films are fetched the same way. */
export const useWorkSource = (
  work: { readonly id: string; readonly url: string },
  options?: MediaSourceOptions,
): RetryableSource => useMediaSource(work.url, api => api.images.content(work.id), options)
