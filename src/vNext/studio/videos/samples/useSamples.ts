import { useEffect } from 'react'
import type { VideoSample } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { lastVisitOf } from '../../shared/lastVisit'

/** The published samples. Until they have come those of the last visit, or undefined on the first one. */
export function useSamples(userId: string): readonly VideoSample[] | undefined {
  const api = useApi()
  const visit = lastVisitOf(api, userId)
  const { data, status } = useAsyncResource(() => api.videos.samples(), [api])
  useEffect(() => {
    if (data) visit.samples = data
  }, [visit, data])
  return data ?? visit.samples ?? (status === 'error' ? [] : undefined)
}
