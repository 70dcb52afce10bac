export type LaunchReport = 'launched' | 'no-reaction'

export interface LaunchEnvironment {
  /** Both answer the way to call it off. */
  readonly schedule: (action: () => void, delayMs: number) => () => void
  readonly onFocusLost: (action: () => void) => () => void
}

/** The window loses the focus, or the page is hidden: another program has come to the front. */
export const defaultLaunchEnvironment: LaunchEnvironment = {
  schedule: (action, delayMs) => {
    const timer = setTimeout(action, delayMs)
    return () => clearTimeout(timer)
  },
  onFocusLost: action => {
    const onVisibility = () => {
      if (document.visibilityState === 'hidden') action()
    }
    window.addEventListener('blur', action)
    document.addEventListener('visibilitychange', onVisibility)
    return () => {
      window.removeEventListener('blur', action)
      document.removeEventListener('visibilitychange', onVisibility)
    }
  },
}

/** Tells once whether another program took over. Answers the way to stop watching. */
export function watchToolLaunch(
  timeoutMs: number,
  report: (outcome: LaunchReport) => void,
  { schedule, onFocusLost }: LaunchEnvironment = defaultLaunchEnvironment,
): () => void {
  const cancel = () => {
    cancelTimer()
    unsubscribe()
  }
  const settle = (outcome: LaunchReport) => () => {
    cancel()
    report(outcome)
  }
  const cancelTimer = schedule(settle('no-reaction'), timeoutMs)
  const unsubscribe = onFocusLost(settle('launched'))
  return cancel
}
