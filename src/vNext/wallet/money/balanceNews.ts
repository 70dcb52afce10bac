import { useEffect } from 'react'
import { purgePageCaches } from '../../core/storage/caches'
import { useLatest } from '../../shell/kit/data/useLatest'
import { useReturn } from '../../shell/kit/data/useReturn'

const followers = new Set<() => void>()

/** Money has come: neither a kept copy nor a page that is open shows the old balance any longer. */
export function tellBalanceChanged(userId: string | undefined): void {
  purgePageCaches(userId)
  tellBalanceDoubtful()
}

/** Money may have come: the pages that are open ask. */
export function tellBalanceDoubtful(): void {
  for (const follow of [...followers]) follow()
}

/** Calls back when the balance may have changed: money came, or the user was away, perhaps to pay. */
export function useBalanceNews(onNews: () => void): void {
  const latest = useLatest(onNews)
  useEffect(() => {
    const follow = () => latest.current()
    followers.add(follow)
    return () => void followers.delete(follow)
  }, [latest])
  useReturn(onNews)
}
