import { useCallback, useState } from 'react'
import { useKept } from '../../shell/kit/data/useKept'
import { useLatest } from '../../shell/kit/data/useLatest'
import { replaceRoute } from '../../shell/kit/routing/route'
import { useHashRoute } from '../../shell/kit/routing/useHashRoute'
import type { StudioTab } from './StudioTabs'
import { useWideStudio } from './useWideStudio'

/** Which part of the studio is in sight. */
export function useStudioTab() {
  const isWide = useWideStudio()
  const [tab, show] = useKept<StudioTab>('tab', 'create')
  /** Who was told how a video ended wants to see it, and may be in the studio already. */
  const focus = useHashRoute().query.get('focus')
  const [followed, setFollowed] = useState<string | null>(null)
  if (followed !== focus) {
    setFollowed(focus)
    if (focus === 'works' || focus === 'tasks') show(focus)
  }
  // Beside the form stand the works, until the tasks are asked for.
  const shownTab: StudioTab = isWide && tab === 'create' ? 'works' : tab

  const latest = useLatest({ isWide, focus })
  const select = useCallback(
    (next: StudioTab) => {
      show(next)
      // Else the next notice would lead to the address that is there already, and nothing would move.
      if (latest.current.focus !== null) replaceRoute('/videos')
    },
    [latest, show],
  )
  const showForm = useCallback(() => {
    if (!latest.current.isWide) select('create')
  }, [latest, select])
  return { isWide, tab, shownTab, select, showForm }
}
