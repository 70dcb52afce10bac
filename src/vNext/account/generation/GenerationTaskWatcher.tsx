import { useEffect } from 'react'
import { useApi, useSession } from '../../core/contexts'
import { watchGenerations } from './generationWatch'

/** Shows nothing itself: what it finds out, the notices tell. */
export function GenerationTaskWatcher() {
  const api = useApi()
  const { user, store } = useSession()
  const userId = user?.id

  useEffect(() => {
    if (userId) return watchGenerations(api, userId, () => store.getUser()?.id === userId)
  }, [api, userId, store])

  return null
}
