import { useCallback, useState } from 'react'
import { useLatest } from '../../shell/kit/data/useLatest'
import { useHashRoute } from '../../shell/kit/routing/useHashRoute'
import type { StudioTab } from './StudioTabs'
import { useWideStudio } from './useWideStudio'

/** Which part of the studio is in sight, and whether something new waits in another. */
export function useStudioTab() {
  const isWide = useWideStudio()
  /** Who was told that a video is done wants to see it. */
  const isNoticeFollowed = useHashRoute().query.get('focus') === 'works'
  const [tab, setTab] = useState<StudioTab>(isNoticeFollowed ? 'works' : 'create')
  const [hasNewWorks, setHasNewWorks] = useState(false)
  // Beside the form stand the works, until the tasks are asked for.
  const shownTab: StudioTab = isWide && tab === 'create' ? 'works' : tab
  const latest = useLatest({ isWide, shownTab })

  const select = useCallback((next: StudioTab) => {
    setTab(next)
    if (next === 'works') setHasNewWorks(false)
  }, [])
  const showForm = useCallback(() => {
    if (!latest.current.isWide) setTab('create')
  }, [latest])
  const noteNewWork = useCallback(() => {
    if (latest.current.shownTab !== 'works') setHasNewWorks(true)
  }, [latest])
  return { isWide, tab, shownTab, hasNewWorks, select, showForm, noteNewWork }
}
