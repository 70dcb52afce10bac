import { useCallback, useState } from 'react'
import { useLatest } from '../../shell/kit/data/useLatest'
import { useHashRoute } from '../../shell/kit/routing/useHashRoute'
import type { StudioTab } from './StudioTabs'
import { useWideStudio } from './useWideStudio'

/** Which part of the studio is in sight. */
export function useStudioTab() {
  const isWide = useWideStudio()
  /** Who was told how a video ended wants to see it. */
  const focus = useHashRoute().query.get('focus')
  const [tab, select] = useState<StudioTab>(focus === 'works' || focus === 'tasks' ? focus : 'create')
  // Beside the form stand the works, until the tasks are asked for.
  const shownTab: StudioTab = isWide && tab === 'create' ? 'works' : tab
  const latest = useLatest(isWide)
  const showForm = useCallback(() => {
    if (!latest.current) select('create')
  }, [latest])
  return { isWide, tab, shownTab, select, showForm }
}
