import { useEffect, useReducer } from 'react'
import { COACH_SEEDED_EVENT, completeCoachSection, recordTipShown, setTipsMuted } from '../kit/guides/marks'
import { useHashRoute } from '../kit/routing/useHashRoute'
import { CoachSection } from './CoachSection'
import { dueCoach } from './dueCoach'

const CHECK_MS = 500

/** Explains the controls of a page to who sees it for the first time, and now and then reminds of one. */
export function CoachMarks({ userId }: { userId: string }) {
  const { path } = useHashRoute()
  const [, checkAgain] = useReducer((checks: number) => checks + 1, 0)
  const due = dueCoach(userId, path, Date.now())
  const hasMore = due !== null

  useEffect(() => {
    window.addEventListener(COACH_SEEDED_EVENT, checkAgain)
    document.addEventListener('visibilitychange', checkAgain)
    return () => {
      window.removeEventListener(COACH_SEEDED_EVENT, checkAgain)
      document.removeEventListener('visibilitychange', checkAgain)
    }
  }, [])

  // Sheets and tours come and go without a word to this component.
  useEffect(() => {
    if (!hasMore) return
    const timer = setInterval(checkAgain, CHECK_MS)
    return () => clearInterval(timer)
  }, [hasMore])

  if (!due || due.kind === 'waiting') return null

  if (due.kind === 'section') {
    const { script } = due
    const complete = () => {
      completeCoachSection(userId, script.id)
      checkAgain()
    }
    return <CoachSection key={`${userId}.${script.id}`} section={script} userId={userId} onDone={complete} />
  }

  const { id, script } = due.tip
  const record = () => {
    recordTipShown(userId, id, Date.now())
    checkAgain()
  }
  const mute = () => {
    setTipsMuted(userId, true)
    checkAgain()
  }
  return (
    <CoachSection
      key={`${userId}.${script.id}`}
      section={script}
      userId={userId}
      onDone={record}
      skipText="不再出现"
      onSkip={mute}
    />
  )
}
