import type { ReactNode } from 'react'
import { isNativeApp } from '../../core/device/platform'
import { classes } from '../kit/ui/classes'
import { LazyPart, lazyPart } from '../kit/ui/LazyPart'
import '../kit/ui/avatar.css'
import '../kit/ui/consoleNav.css'
import './frame.css'

// Phones and the sign-in form never show it.
export const ConsoleNav = lazyPart(() => import('./ConsoleNav'), 'ConsoleNav')

interface FrameProps {
  readonly layout: 'phone' | 'card' | 'console'
  /** In the console: the path of the navigation entry to light. */
  readonly active?: string
  /** In the console: a page in its column, or one that fills the main area. */
  readonly mode?: 'page' | 'fill'
  /** Keeps the console's navigation on narrow screens, as a strip above the page. */
  readonly always?: boolean
  readonly children: ReactNode
}

/**
 * What stands around a page. All layouts share one tree, so that the page lives on, with its streams and
 * forms, when the window grows or a tablet is turned.
 */
export function Frame({ layout, active = '', mode = 'page', always, children }: FrameProps) {
  if (isNativeApp()) return <main className="qc-native">{children}</main>
  const isConsole = layout === 'console'
  const isFill = mode === 'fill'
  return (
    <div
      className={isConsole ? classes('qc-console', isFill && 'is-fill', always && 'is-always') : 'qc-stage'}
    >
      {isConsole && (
        <LazyPart source={ConsoleNav} active={active} fallback={<aside className="qc-console-side" />} />
      )}
      <main
        className={
          isConsole
            ? classes('qc-console-main', isFill ? 'is-fill' : 'is-page')
            : classes('qc-phone', layout === 'card' && 'is-card')
        }
      >
        {children}
      </main>
    </div>
  )
}
