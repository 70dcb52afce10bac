/*
 * Covers the start of the app with a drawn mark and calls onDone after fading out. One timer marks
 * the drawing as finished, another dismisses the splash at the latest moment, and a click
 * dismisses it at once. All of them feed isLeaving, which starts the fade and the last timer.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { classes } from './classes'
import { MARK_STROKES } from './markStrokes'
import { prefersReducedMotion } from './motion'
import './marks.css'
import './splash.css'

const SPLASH_MIN_MS = 1580
/**
 * The upper limit, which holds even if the app never becomes ready: leaving starts at 3200 ms and
 * onDone follows at 3630 ms.
 */
const SPLASH_MAX_MS = 3200
const SPLASH_MIN_REDUCED_MS = 450
const SPLASH_MAX_REDUCED_MS = 900
const SPLASH_FADE_MS = 430

interface SplashScreenProps {
  readonly onDone: () => void
  readonly ready?: boolean
}

/** Draws the mark while the app starts; it leaves when the drawing is finished and the app is ready. */
export function SplashScreen({ onDone, ready = true }: SplashScreenProps) {
  const { t } = useI18n()
  // Read once at mounting, so a later change of the preference does not restart the timers.
  const [isReduced] = useState(prefersReducedMotion)
  const [isDrawn, setIsDrawn] = useState(false)
  const [isDismissed, setIsDismissed] = useState(false)
  // Ready after 1000 ms, it still waits for the drawing at 1580 ms. If ready turns false again
  // during the fade, leaving is called off unless the splash was dismissed.
  const isLeaving = isDismissed || (isDrawn && ready)
  // Calls the latest onDone without being a dependency, so a new function from the parent does not
  // restart the fade.
  const done = useEffectEvent(onDone)

  useEffect(() => {
    const timers = [
      setTimeout(() => setIsDrawn(true), isReduced ? SPLASH_MIN_REDUCED_MS : SPLASH_MIN_MS),
      setTimeout(() => setIsDismissed(true), isReduced ? SPLASH_MAX_REDUCED_MS : SPLASH_MAX_MS),
    ]
    return () => timers.forEach(clearTimeout)
  }, [isReduced])

  useEffect(() => {
    if (!isLeaving) return
    const timer = setTimeout(() => done(), SPLASH_FADE_MS)
    return () => clearTimeout(timer)
  }, [isLeaving])

  return (
    <div
      className={classes('qc-splash', isReduced && 'is-reduced', isLeaving && 'is-leaving')}
      aria-hidden="true"
      onClick={() => setIsDismissed(true)}
    >
      <svg className="qc-glyph" width="120" height="120" viewBox="0 0 1024 1024" aria-hidden="true">
        {MARK_STROKES.map(stroke => (
          <path key={stroke} d={stroke} pathLength="1" />
        ))}
        <circle cx="506" cy="712" r="40" />
      </svg>
      <b>{t('栖川')}</b>
    </div>
  )
}
