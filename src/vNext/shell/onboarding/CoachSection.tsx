import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { readCoachStep, writeCoachStep } from '../kit/guides/marks'
import { useWriting } from '../kit/guides/useWriting'
import { classes, isComposing, prefersReducedMotion } from '../kit/ui'
import { isAnswerRunning, isInSight, isOverAnswer, isOverlayOpen, scrollPageToTop } from './coachScreen'
import type { CoachAnchor, CoachScript } from './coachSections'
import { placeCoachBubble } from './placeCoachBubble'
import { watchPlace } from './watchPlace'
import '../kit/styles/coach.css'
import './coachSection.css'

const LOOK_MS = 500
const MAX_MISSES = 8
const MAX_SCROLLS = 3
const SCROLL_PAUSE_MS = 700
const MARGIN_PX = 8
const GAP_PX = 9
const RING_PX = 3
/** Whoever reads about a control of the composer may want to write and send: the bubble covers none of it. */
const KEPT_CLEAR = '.qc-composer-card'

interface CoachSectionProps {
  readonly section: CoachScript
  readonly userId: string
  readonly onDone: () => void
  readonly skipText?: string
  readonly onSkip?: () => void
}

/** Bubbles that explain the controls of a section, one after the other. */
export function CoachSection({
  section,
  userId,
  onDone,
  skipText = '跳过这部分',
  onSkip = onDone,
}: CoachSectionProps) {
  const { t } = useI18n()
  const bubble = useRef<HTMLDivElement>(null)
  const ring = useRef<HTMLElement>(null)
  const lastStep = section.steps.length - 1
  const [step, setStep] = useState(() => Math.min(readCoachStep(userId, section.id), lastStep))
  const reached = useRef(step)

  const end = (tell: () => void) => {
    reached.current = section.steps.length
    setStep(reached.current)
    tell()
    scrollPageToTop()
  }
  // A tap and a missed anchor may both want to leave the same step.
  const leave = (from: number) => {
    if (reached.current !== from) return
    if (from >= lastStep) return end(onDone)
    reached.current = from + 1
    writeCoachStep(userId, section.id, reached.current)
    setStep(reached.current)
  }

  const anchor = useAnchor(section, step, () => leave(step))
  const isShown = useBubblePlace(bubble, ring, anchor, section.elevated === true)
  useAnchorTap(anchor, () => leave(step))
  useEscape(isShown, () => end(onDone))

  if (!anchor) return null
  return (
    <>
      <i
        ref={ring}
        className={classes('qc-coach-ring is-mark', !isShown && 'is-waiting')}
        aria-hidden="true"
      />
      <div ref={bubble} className={classes('qc-coach is-mark', !isShown && 'is-waiting')} aria-live="polite">
        <button type="button" className="qc-coach-text" onClick={() => leave(step)}>
          {t(anchor.text)}
        </button>
        <div className="qc-coach-foot">
          {section.steps.length > 1 && (
            <span className="qc-coach-dots" aria-hidden="true">
              {section.steps.map((_, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: a step is its place in the row
                <i key={index} className={classes(index === step && 'is-active')} />
              ))}
            </span>
          )}
          <button type="button" className="qc-coach-skip" onClick={() => end(onSkip)}>
            {t(skipText)}
          </button>
          <span className="qc-coach-hint">{t(step === lastStep ? '知道了' : '轻点继续')}</span>
        </div>
      </div>
    </>
  )
}

/** The control of the present step; steps whose control never comes are passed over. */
function useAnchor(section: CoachScript, step: number, onPassOver: () => void): CoachAnchor | null {
  const [anchor, setAnchor] = useState<CoachAnchor | null>(null)
  const passOver = useEffectEvent(onPassOver)

  useLayoutEffect(() => {
    const current = section.steps[step]
    if (!current) return setAnchor(null)
    let misses = 0

    const look = () => {
      if (current.skipWhen?.()) return passOver()
      const found = current.resolve()
      setAnchor(last => (isSameAnchor(last, found) ? last : found))
      return found
    }
    const poll = () => {
      const canGoOn = !look() && section.steps.some(other => other !== current && other.resolve() !== null)
      misses = canGoOn ? misses + 1 : 0
      if (misses > MAX_MISSES) passOver()
    }

    look()
    const timer = setInterval(poll, LOOK_MS)
    window.addEventListener('resize', look)
    document.addEventListener('visibilitychange', look)
    return () => {
      clearInterval(timer)
      window.removeEventListener('resize', look)
      document.removeEventListener('visibilitychange', look)
    }
  }, [section, step])

  return anchor
}

function isSameAnchor(one: CoachAnchor | null, other: CoachAnchor | null): boolean {
  return one?.el === other?.el && one?.text === other?.text && one?.placement === other?.placement
}

/** Keeps the bubble beside its anchor, whatever moves; answers whether it can be seen. */
function useBubblePlace(
  bubble: RefObject<HTMLElement | null>,
  ring: RefObject<HTMLElement | null>,
  anchor: CoachAnchor | null,
  isElevated: boolean,
): boolean {
  const [isShown, setIsShown] = useState(false)
  const isWriting = useWriting()

  useLayoutEffect(() => {
    if (!anchor) return setIsShown(false)
    let scrolls = 0
    let scrolledAt = Number.NEGATIVE_INFINITY
    // Once read, a control may leave the screen: the page shows what the user went for.
    let wasShown = false

    // Over a sheet the hint is about that sheet.
    const isCovered = () => !isElevated && isOverlayOpen()
    /** Who writes or gets an answer has no eye for hints, and reads the answer afterwards. */
    let hasTurnedAway = false
    const isTurnedAway = () => {
      const isAway = !isElevated && (isWriting() || isAnswerRunning())
      hasTurnedAway ||= isAway
      return isAway
    }

    const place = () => {
      const box = bubble.current
      const rect = anchor.el.getBoundingClientRect()
      if (!box || isCovered() || isTurnedAway() || rect.width === 0 || rect.height === 0) return false
      if (!isInSight(anchor.el)) {
        const now = performance.now()
        if (!wasShown && scrolls < MAX_SCROLLS && now - scrolledAt >= SCROLL_PAUSE_MS) {
          scrolls += 1
          scrolledAt = now
          anchor.el.scrollIntoView({ block: 'center', behavior: prefersReducedMotion() ? 'auto' : 'smooth' })
        }
        return false
      }
      const kept = (anchor.el.closest(KEPT_CLEAR) ?? anchor.el).getBoundingClientRect()
      const clear = { left: rect.left, width: rect.width, top: kept.top, height: kept.height }
      const size = { width: box.offsetWidth, height: box.offsetHeight }
      const viewport = { width: window.innerWidth, height: window.innerHeight }
      const spot = placeCoachBubble(clear, size, viewport, anchor.placement, MARGIN_PX, GAP_PX)
      if (hasTurnedAway && isOverAnswer({ ...size, left: spot.left, top: spot.top })) return false
      ring.current?.style.setProperty('inset', ringAround(rect))
      box.style.transform = `translate(${Math.round(spot.left)}px, ${Math.round(spot.top)}px)`
      box.style.setProperty('--arrow', `${spot.arrow ?? 0}px`)
      box.dataset.side = spot.arrow === null ? 'beside' : spot.side
      box.dataset.half = spot.half
      wasShown = true
      return true
    }

    return watchPlace(anchor.el, bubble.current, () => setIsShown(place()))
  }, [anchor, bubble, ring, isElevated, isWriting])

  return isShown
}

const ringAround = ({ top, left, right, bottom }: DOMRect) =>
  [top, window.innerWidth - right, window.innerHeight - bottom, left]
    .map(edge => `${Math.round(edge) - RING_PX}px`)
    .join(' ')

/** Using the control itself counts as read. */
function useAnchorTap(anchor: CoachAnchor | null, onTap: () => void): void {
  const tapped = useEffectEvent(onTap)
  useEffect(() => {
    if (!anchor) return
    const onClick = (event: MouseEvent) => {
      // Seen before the page handles it, and answered after: the tap may take both away.
      if (event.target instanceof Node && anchor.el.contains(event.target)) setTimeout(() => tapped())
    }
    window.addEventListener('click', onClick, true)
    return () => window.removeEventListener('click', onClick, true)
  }, [anchor])
}

function useEscape(isActive: boolean, onEscape: () => void): void {
  const escaped = useEffectEvent(onEscape)
  useEffect(() => {
    if (!isActive) return
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && !isComposing(event) && !isOverlayOpen()) escaped()
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [isActive])
}
