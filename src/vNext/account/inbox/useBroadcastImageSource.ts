import type { QichuanApi } from '../../core/api/QichuanApi'
import { useApiBlobUrl } from '../../shell/kit/device/useApiBlobUrl'

export type BroadcastKind = 'announcement' | 'notice'

export interface BroadcastImageSource {
  readonly src: string | null
  readonly loading: boolean
  readonly failed: boolean
  readonly retry: () => void
}

/** Administrators also see the pictures of what was taken back. */
const LOADERS = {
  announcement: {
    user: (api: QichuanApi, id: string) => api.announcements.imageContent(id),
    admin: (api: QichuanApi, id: string) => api.admin.announcementImageContent(id),
  },
  notice: {
    user: (api: QichuanApi, id: string) => api.notices.imageContent(id),
    admin: (api: QichuanApi, id: string) => api.admin.noticeImageContent(id),
  },
} as const

/** The picture is asked for by id; its address only says that there is one, unless it holds the picture itself. */
export function useBroadcastImageSource(
  kind: BroadcastKind,
  id: string,
  url: string | null,
  { admin = false }: { readonly admin?: boolean } = {},
): BroadcastImageSource {
  const isInline = url?.startsWith('data:') ?? false
  const isLoaded = Boolean(url) && !isInline
  const load = LOADERS[kind][admin ? 'admin' : 'user']
  const { src, failed, retry } = useApiBlobUrl(api => load(api, id), [load, id, url], { enabled: isLoaded })
  if (!isLoaded) return { src: url || null, loading: false, failed: false, retry }
  return { src, loading: src === null && !failed, failed, retry }
}
