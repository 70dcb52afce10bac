import { useEffect, useState } from 'react'
import type { VideoItem } from '../../../core/api/types'
import { acceptsLocalData } from '../../../core/storage/caches'
import { accountDataKey } from '../../../core/storage/keys'
import { deviceStorage } from '../../../core/storage/safe'

const seenKey = (userId: string) => accountDataKey(userId, 'videos.seenUntil')

function readSeenUntil(userId: string): number | null {
  const stored = deviceStorage.getJson(seenKey(userId))
  return typeof stored === 'number' ? stored : null
}

/**
 * Whether a video was finished since its user last looked at the finished ones, wherever they were when it was done.
 * `works` are undefined until they are loaded.
 */
export function useUnseenWorks(
  userId: string,
  works: readonly VideoItem[] | undefined,
  isLooking: boolean,
): boolean {
  const [seenUntil, setSeenUntil] = useState(() => readSeenUntil(userId))
  const newest = works && Math.max(0, ...works.map(({ createdAt }) => Date.parse(createdAt)))
  // On a device that knows nothing yet, what is there already is no news.
  const isSeen = isLooking || seenUntil === null
  useEffect(() => {
    if (!isSeen || newest === undefined) return
    setSeenUntil(newest)
    if (acceptsLocalData(userId)) deviceStorage.setJson(seenKey(userId), newest)
  }, [userId, isSeen, newest])
  return !isSeen && newest !== undefined && newest > seenUntil
}
