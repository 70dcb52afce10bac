import { useEffect } from 'react'
import { useSession } from '../../../core/contexts'
import { acceptsLocalData, purgePageCaches } from '../../../core/storage/caches'
import { accountDataKey } from '../../../core/storage/keys'
import { deviceStorage } from '../../../core/storage/safe'
import { useLatest } from './useLatest'
import { useReturn } from './useReturn'

const followers = new Set<() => void>()

/** Written for the other tabs, which hear of every change. */
const newsKey = (userId: string) => accountDataKey(userId, 'balance.news')

/** Money has come: neither a kept copy nor a page that is open shows the old balance any longer. */
export function tellBalanceChanged(userId: string | undefined): void {
  purgePageCaches(userId)
  if (userId && acceptsLocalData(userId)) deviceStorage.setJson(newsKey(userId), Date.now())
  tellBalanceDoubtful()
}

/** Money may have come: the pages that are open ask. */
export function tellBalanceDoubtful(): void {
  for (const follow of [...followers]) follow()
}

/**
 * Calls back when the balance may have changed: money came, in whichever tab, or the user was away, perhaps to pay.
 */
export function useBalanceNews(onNews: () => void): void {
  const userId = useSession().user?.id
  const latest = useLatest(onNews)
  useEffect(() => {
    const follow = () => latest.current()
    const hear = ({ key, newValue }: StorageEvent) => {
      if (userId && key === newsKey(userId) && newValue !== null) follow()
    }
    followers.add(follow)
    window.addEventListener('storage', hear)
    return () => {
      followers.delete(follow)
      window.removeEventListener('storage', hear)
    }
  }, [latest, userId])
  useReturn(onNews)
}
