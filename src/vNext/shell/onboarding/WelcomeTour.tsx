import { Check } from 'lucide-react'
import { type CSSProperties, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { readWorkbenchLayout } from '../../chat/workbenchLayout'
import { isNativeApp } from '../../core/device/platform'
import { beginBusy, busyCount, endBusy, ONBOARDING_GUIDE_BUSY_KEY } from '../../core/flags/busy'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useWideLayout } from '../kit/routing/wideLayout'
import { AppLogo, Button, Chip, classes, prefersReducedMotion, useModalFocusTrap } from '../kit/ui'
import { TourDemo } from './TourDemo'
import { TourStepText } from './TourStepText'
import {
  completeStep,
  leaveStep,
  type PreparedTourStep,
  prepareTourStep,
  TOUR_NEXT_STEP_DELAY_MS,
  TOUR_PACES,
  TOUR_START,
  TOUR_TICK_MS,
  typeNext,
} from './tourRun'
import { type TourChoice, type TourDestination, type TourStepId, tourStepsFor } from './tourSteps'
import './welcomeTour.css'

const PIN_DISTANCE_PX = 140

export interface WelcomeTourProps {
  /** The user has talked here before. */
  readonly veteran?: boolean
  readonly onFinish: (destination?: TourDestination) => void
}

/** A talk with the product's assistant that shows a newcomer around. */
export function WelcomeTour({ veteran = false, onFinish }: WelcomeTourProps) {
  const { t } = useI18n()
  const dialog = useRef<HTMLElement>(null)
  const [stack] = useState(busyCount)
  const { steps, run, isTyped, complete, pick } = useTourRun(veteran)
  const scroller = useScrollToNewest(run.past.length, run.shown, isTyped)
  useModalFocusTrap(true, dialog, () => onFinish())
  useEffect(() => {
    beginBusy(ONBOARDING_GUIDE_BUSY_KEY)
    return () => endBusy(ONBOARDING_GUIDE_BUSY_KEY)
  }, [])

  const answer = (choice: TourChoice) => {
    pick(choice)
    // The pressed button takes no key any more; from here the arrow keys scroll, and Tab leads to the next answers.
    scroller.current?.focus({ preventScroll: true })
  }

  return (
    <section
      ref={dialog}
      className="qc-onboard"
      style={{ '--stack': stack } as CSSProperties}
      role="dialog"
      aria-modal="true"
      aria-label={t('新手引导')}
      tabIndex={-1}
    >
      <header className="qc-onboard-head">
        <AppLogo size={30} />
        <h2>{t('使用引导')}</h2>
        <Button variant="text" small onClick={() => onFinish()}>
          {t('跳过')}
        </Button>
      </header>
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: it only hurries the typing */}
      <div
        ref={scroller}
        className={classes('qc-onboard-scroll', isTyped && 'is-typed')}
        tabIndex={-1}
        onClick={complete}
      >
        <div className="qc-onboard-talk" role="log" aria-busy={!isTyped}>
          {run.past.map(({ step, picked }) => (
            <TourMessage key={step} step={steps[step]} picked={picked} />
          ))}
          <TourMessage
            key={run.step}
            step={steps[run.step]}
            shown={run.shown}
            onPick={answer}
            onFinish={onFinish}
          />
        </div>
      </div>
    </section>
  )
}

interface TourMessageProps {
  readonly step: PreparedTourStep
  /** Characters typed so far; all of them when left out. */
  readonly shown?: number
  readonly picked?: TourChoice | undefined
  readonly onPick?: (choice: TourChoice) => void
  readonly onFinish?: WelcomeTourProps['onFinish']
}

function TourMessage({ step, shown = step.total, picked, onPick, onFinish }: TourMessageProps) {
  const { t } = useI18n()
  const isTyped = shown >= step.total
  return (
    <>
      <article className="qc-onboard-msg">
        <AppLogo size={32} />
        <div className="qc-onboard-said">
          <div className="qc-onboard-bubble">
            <TourStepText step={step} shown={shown} />
            {isTyped && step.demo && <TourDemo name={step.demo} />}
          </div>
          {isTyped && step.choices && (
            <div className="qc-onboard-answers">
              {step.choices.map(choice => (
                <ChoiceButton
                  key={choice.id}
                  choice={choice}
                  isPicked={picked?.id === choice.id}
                  onPick={picked ? undefined : onPick}
                />
              ))}
            </div>
          )}
          {isTyped && step.actions && (
            <div className="qc-onboard-answers">
              {step.actions.map(({ id, label, primary, dest }) => (
                <Button key={id} variant={primary ? 'primary' : 'plain'} onClick={() => onFinish?.(dest)}>
                  {t(label)}
                </Button>
              ))}
            </div>
          )}
        </div>
      </article>
      {picked && <p className="qc-onboard-reply">{t(picked.label)}</p>}
    </>
  )
}

interface ChoiceButtonProps {
  readonly choice: TourChoice
  readonly isPicked: boolean
  readonly onPick: ((choice: TourChoice) => void) | undefined
}

function ChoiceButton({ choice, isPicked, onPick }: ChoiceButtonProps) {
  const { t } = useI18n()
  return (
    <Button
      variant={choice.sub ? 'plain' : 'primary'}
      className={classes(choice.sub && 'qc-onboard-choice', isPicked && 'is-picked')}
      disabled={!onPick}
      onClick={event => {
        // The tap would also hurry the step that it starts.
        event.stopPropagation()
        onPick?.(choice)
      }}
    >
      <span>
        {t(choice.label)}
        {choice.sub && <small>{t(choice.sub)}</small>}
      </span>
      {choice.recommended && <Chip tone="accent">{t('推荐')}</Chip>}
      {isPicked && <Check className="qc-icon" size={16} aria-hidden="true" />}
    </Button>
  )
}

function useTourRun(veteran: boolean) {
  const { t, lang } = useI18n()
  const isWide = useWideLayout() && !isNativeApp()
  const [isVeteran] = useState(veteran)
  const [layout] = useState(readWorkbenchLayout)
  const [isReduced] = useState(prefersReducedMotion)
  const [run, setRun] = useState(TOUR_START)

  const steps = useMemo(() => {
    const script = tourStepsFor([isVeteran ? 'veteran' : 'newcomer', isWide ? 'wide' : layout])
    return Object.fromEntries(script.map(step => [step.id, prepareTourStep(step, t)])) as Record<
      TourStepId,
      PreparedTourStep
    >
  }, [t, isVeteran, isWide, layout])

  const step = steps[run.step]
  const isTyped = run.shown >= step.total
  const pace = isReduced ? 'whole' : TOUR_PACES[lang]

  useEffect(() => {
    if (isTyped) return
    const timer = setInterval(() => setRun(now => typeNext(now, step, pace)), TOUR_TICK_MS)
    return () => clearInterval(timer)
  }, [isTyped, step, pace])

  useEffect(() => {
    const next = step.auto
    if (!isTyped || !next) return
    const follow = () => setRun(now => leaveStep(now, step.id, next))
    const timer = setTimeout(follow, isReduced ? 0 : TOUR_NEXT_STEP_DELAY_MS)
    return () => clearTimeout(timer)
  }, [isTyped, step, isReduced])

  return {
    steps,
    run,
    isTyped,
    complete: () => setRun(now => completeStep(now, step)),
    pick: (choice: TourChoice) => setRun(now => leaveStep(now, step.id, choice.next, choice)),
  }
}

/** Follows the talk; who scrolled up to read is left there until something new is said. */
function useScrollToNewest(said: number, shown: number, isTyped: boolean) {
  const scroller = useRef<HTMLDivElement>(null)
  const last = useRef({ said: -1, isTyped: false })
  useLayoutEffect(() => {
    const view = scroller.current
    if (!view) return
    const isNews = said !== last.current.said || (isTyped && !last.current.isTyped)
    last.current = { said, isTyped }
    const distance = view.scrollHeight - view.clientHeight - view.scrollTop
    if (isNews || (shown > 0 && distance < PIN_DISTANCE_PX)) view.scrollTop = view.scrollHeight
  }, [said, shown, isTyped])
  return scroller
}
