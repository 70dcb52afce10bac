import { useEffect, useState } from 'react'
import { whenIdle } from '../../../shell/kit/device/timing'
import { LazyPart, lazyPart } from '../../../shell/kit/ui/LazyPart'
import { LazyPartOffline } from '../../../shell/kit/ui/LazyPartOffline'
import { loadMarkdown } from '../../LazyMarkdown'
import { useChatPageState } from '../../state/chatPage'
import { MessageListPart } from '../messageListPart'

const Surfaces = lazyPart(() => import('./Surfaces'), 'Surfaces')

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
        for (const load of [MessageListPart.preload, loadMarkdown]) load().catch(() => {})
      }),
    [],
  )
  return (
    (isWanted || isTime) && (
      <LazyPart source={Surfaces} ahead={!isWanted} offline={retry => <LazyPartOffline onRetry={retry} />} />
    )
  )
}
