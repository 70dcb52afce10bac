import { lazy, Suspense, useEffect, useState } from 'react'
import { whenIdle } from '../../../shell/device/timing'
import { loadMarkdown } from '../../LazyMarkdown'
import { useChatPageState } from '../chatPage'

const Surfaces = lazy(() => import('./Surfaces').then(module => ({ default: module.Surfaces })))

/** The sheets and dialogs load behind the page, or at once when one is asked for. */
export function LazySurfaces() {
  const isWanted = useChatPageState(
    ({ surface, message }) => message !== null || (surface !== null && surface !== 'conversations'),
  )
  const [isTime, setIsTime] = useState(false)
  useEffect(
    () =>
      whenIdle(() => {
        setIsTime(true)
        // Ready before the first answer; where it cannot be fetched now, the answer asks for it.
        loadMarkdown().catch(() => {})
      }),
    [],
  )
  return (
    (isWanted || isTime) && (
      <Suspense>
        <Surfaces />
      </Suspense>
    )
  )
}
