import { useCallback, useLayoutEffect, useState } from 'react'
import type { RoleplayMedium } from '../core/api/types'
import { useApi } from '../core/contexts'
import { attachCachedObjectUrl, type MediaSource } from './media/objectUrls'

export interface RoleplayMediaState extends MediaSource {
  readonly retry: () => void
}

const PENDING: MediaSource = { src: null, failed: false }
const FAILED: MediaSource = { src: null, failed: true }

/**
 * A picture or the greeting of a card. The card's address only tells one version from the next: the file
 * comes through the API, once for all views of the page.
 */
export function useRoleplayMedia(
  cardId: string,
  kind: RoleplayMedium,
  url: string | null | undefined,
  { admin = false }: { readonly admin?: boolean } = {},
): RoleplayMediaState {
  const api = useApi()
  const [attempt, setAttempt] = useState(0)
  const [loaded, setLoaded] = useState<{ readonly request: string; readonly source: MediaSource }>()
  const isInline = url?.startsWith('data:') ?? false
  const key = `${admin ? 'a' : 'u'}:${cardId}:${kind}:${url}`
  const request = `${attempt} ${key}`

  // A layout effect, so that a picture that is already here does not blink.
  useLayoutEffect(() => {
    if (!url || isInline) return
    const load = () =>
      admin ? api.admin.roleplayMediaContent(cardId, kind) : api.roleplay.mediaContent(cardId, kind)
    return attachCachedObjectUrl(key, load, source => setLoaded({ request, source }))
  }, [api, admin, cardId, kind, url, isInline, key, request])

  const retry = useCallback(() => setAttempt(count => count + 1), [])
  if (!url) return { ...FAILED, retry }
  if (isInline) return { src: url, failed: false, retry }
  return { ...(loaded?.request === request ? loaded.source : PENDING), retry }
}
