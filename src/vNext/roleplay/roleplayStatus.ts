import { useEffect, useState } from 'react'
import type { QichuanApi } from '../core/api/QichuanApi'
import type { RoleplayStatus } from '../core/api/types'
import { useApi } from '../core/contexts'
import { forgetWithUser } from '../core/userMemory'

/** What the whole application asks about role-play, loaded once for all screens. */
export interface RoleplayStatusView {
  readonly enabled: boolean
  readonly ttsAvailable: boolean
  readonly ttsPricePerKcharMicrounits: number
  readonly allowedModels: readonly string[]
  readonly defaultModel: string | null
  readonly preferredModel: string | null
  readonly preferredModelUnavailable: string | null
  readonly modelBlurbs: Readonly<Record<string, string>>
}

export interface CachedRoleplayStatus extends RoleplayStatusView {
  readonly at: number
}

export const ROLEPLAY_STATUS_TTL_MS = 300_000

export const ROLEPLAY_STATUS_DEFAULTS: RoleplayStatusView = {
  enabled: false,
  ttsAvailable: false,
  ttsPricePerKcharMicrounits: 0,
  allowedModels: [],
  defaultModel: null,
  preferredModel: null,
  preferredModelUnavailable: null,
  modelBlurbs: {},
}

let cached: CachedRoleplayStatus | null = null
let loading: Promise<CachedRoleplayStatus | null> | null = null
forgetWithUser(() => {
  cached = null
  loading = null
})

type StatusLoad =
  { readonly hit: CachedRoleplayStatus } | { readonly pending: Promise<CachedRoleplayStatus | null> }

/** The status known for less than five minutes, or the one request that all callers wait for. */
export function loadRoleplayStatus(api: QichuanApi): StatusLoad {
  if (cached && Date.now() - cached.at < ROLEPLAY_STATUS_TTL_MS) return { hit: cached }
  if (loading) return { pending: loading }
  const pending: Promise<CachedRoleplayStatus | null> = api.roleplay
    .status()
    .then(status => ({ ...viewOf(status), at: Date.now() }))
    // Screens keep what they show; the next one that opens asks again.
    .catch(() => null)
    .then(loaded => {
      // An answer for a user who has left meanwhile is not kept.
      if (loading === pending) {
        cached = loaded ?? cached
        loading = null
      }
      return loaded
    })
  loading = pending
  return { pending }
}

export function useRoleplayStatus(): RoleplayStatusView {
  const api = useApi()
  const [status, setStatus] = useState<RoleplayStatusView>(() => cached ?? ROLEPLAY_STATUS_DEFAULTS)
  useEffect(() => {
    const load = loadRoleplayStatus(api)
    if ('hit' in load) {
      setStatus(load.hit)
      return
    }
    let isMounted = true
    void load.pending.then(loaded => {
      if (isMounted && loaded) setStatus(loaded)
    })
    return () => {
      isMounted = false
    }
  }, [api])
  return status
}

/** Whether replies can be heard, and what that costs. */
export function useRoleplayTts(): { readonly available: boolean; readonly pricePerKcharMicrounits: number } {
  const { ttsAvailable, ttsPricePerKcharMicrounits } = useRoleplayStatus()
  return { available: ttsAvailable, pricePerKcharMicrounits: ttsPricePerKcharMicrounits }
}

/** After the user chose another model for the tavern. */
export function setPreferredRoleplayModel(modelId: string): void {
  if (cached) cached = { ...cached, preferredModel: modelId, preferredModelUnavailable: null }
}

function viewOf(status: RoleplayStatus): RoleplayStatusView {
  return {
    enabled: status.enabled,
    ttsAvailable: status.tts.available,
    ttsPricePerKcharMicrounits: status.tts.pricePerKcharMicrounits,
    allowedModels: Array.isArray(status.allowedModels) ? status.allowedModels : [],
    defaultModel: status.defaultModel || null,
    preferredModel: status.preferredModel || null,
    preferredModelUnavailable: status.preferredModelUnavailable || null,
    modelBlurbs: status.modelBlurbs ?? {},
  }
}
