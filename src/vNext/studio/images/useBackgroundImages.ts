import { useCallback, useEffect, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useLatest } from '../../shell/kit/data/useLatest'
import { isPageHidden, listGenerationTasks, notifyGenerationTask } from '../../shell/kit/inbox'
import { useToast } from '../../shell/kit/ui'
import {
  type AwaitedTask,
  arrivalsMark,
  awaitedTask,
  collectFinishedImages,
  imagesDoneNotice,
} from '../works/finishedImages'
import type { ImageWorks } from '../works/useImageWorks'
import type { ImageDesk } from './imageDesk'

const RELAY_CHECK_MS = 20_000

/**
 * Brings home the pictures of generations whose answer never reached the page, from whichever visit. Answers
 * the one that is still awaited.
 */
export function useBackgroundImages(
  works: ImageWorks,
  desk: ImageDesk,
  onFinished: () => void,
): AwaitedTask | null {
  const { t } = useI18n()
  const toast = useToast()
  const userId = useSession().user?.id ?? ''
  const phase = useStore(desk.store, run => run.phase)
  const [awaited, setAwaited] = useState<AwaitedTask | null>(null)
  const { save } = works
  const { data: firstPage, reload } = works.relay.first
  const look = useCallback(
    () => setAwaited(userId ? awaitedTask(userId, desk.lastOrderKey()) : null),
    [desk, userId],
  )
  const reloadLocal = works.local.reload
  const latest = useLatest({ look, reload, reloadLocal, onFinished })

  useEffect(() => {
    const timer = setInterval(() => {
      latest.current.look()
      const isAwaiting = listGenerationTasks(userId).some(({ kind }) => kind === 'image')
      if (isAwaiting || desk.isFound()) latest.current.reload()
    }, RELAY_CHECK_MS)
    return () => clearInterval(timer)
  }, [latest, desk, userId])

  // Out of sight, the application or another tab may have brought pictures home.
  useEffect(() => {
    let seen = arrivalsMark(userId)
    const compare = () => {
      const mark = arrivalsMark(userId)
      const hasNews = !isPageHidden() && mark !== seen
      seen = mark
      if (!hasNews) return
      const { look, reload, reloadLocal, onFinished } = latest.current
      reload()
      reloadLocal()
      onFinished()
      look()
    }
    document.addEventListener('visibilitychange', compare)
    return () => document.removeEventListener('visibilitychange', compare)
  }, [latest, userId])

  useEffect(() => {
    latest.current.look()
    // The answer was lost or not waited for: the pictures may be there already.
    if (phase === 'left' || phase === 'unconfirmed') latest.current.reload()
  }, [latest, phase])

  const run = useRef({})
  useEffect(() => {
    if (!userId || !firstPage) return
    const thisRun = {}
    run.current = thisRun
    const collect = async () => {
      const finished = await collectFinishedImages({
        userId,
        images: firstPage.items,
        save: (image, edit) => save([image], edit),
        isWanted: () => run.current === thisRun,
      })
      for (const { images } of finished) {
        void notifyGenerationTask(imagesDoneNotice(userId, images[0]?.prompt ?? ''))
        if (!isPageHidden()) toast(t('图片生成完成'))
      }
      if (finished.length > 0) latest.current.onFinished()
      latest.current.look()
      if (run.current === thisRun) desk.look(firstPage.items)
    }
    void collect()
    return () => {
      run.current = {}
    }
  }, [firstPage, userId, save, toast, t, latest, desk])

  return awaited
}
