import { useEffect, useRef, useState } from 'react'
import type { ModelProbeResult } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { toApiError, writeFailure } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { useToast } from '../../../shell/kit/ui'

export const NO_CHANNELS_TEXT = '网关上没有该模型的归属渠道'

export type ProbeState =
  | { readonly phase: 'running' }
  | { readonly phase: 'done'; readonly result: ModelProbeResult }
  | { readonly phase: 'failed'; readonly message: string }

/** Probes of several models may run side by side; what they found stays until the page is left. */
export function useModelProbes() {
  const api = useApi()
  const toast = useToast()
  const [probes, setProbes] = useState<ReadonlyMap<string, ProbeState>>(new Map())
  const running = useRef(new Set<string>())
  const isOpen = useRef(false)
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])

  const probe = async (modelId: string) => {
    // Each one costs money.
    if (running.current.has(modelId)) return
    running.current.add(modelId)
    const put = (state: ProbeState) => setProbes(now => new Map(now).set(modelId, state))
    put({ phase: 'running' })
    try {
      const result = await api.admin.probeModelHealth(modelId)
      put({ phase: 'done', result })
      if (result.items.length === 0 && isOpen.current) toast(translate(NO_CHANNELS_TEXT))
    } catch (failure) {
      // A probe without an answer may have cost money all the same.
      put({ phase: 'failed', message: writeFailure(toApiError(failure), false).message })
    }
    running.current.delete(modelId)
  }
  return { probes, probe }
}
