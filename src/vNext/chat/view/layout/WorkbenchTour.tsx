import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import {
  beginBusy,
  busyCount,
  endBusy,
  onBusyChange,
  WORKBENCH_TOUR_BUSY_KEY,
} from '../../../core/flags/busy'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { pushBackHandler } from '../../../shell/kit/routing/backStack'
import '../../../shell/kit/styles/coach.css'
import { Button, classes, isComposing } from '../../../shell/kit/ui'
import { markWorkbenchTourSeen } from '../../workbenchLayout'
import './workbenchTour.css'

export const WORKBENCH_TOUR_SETTLE_MS = 900
const RING_PX = 6
const BUBBLE_GAP_PX = 14
const EDGE_PX = 14
const BUBBLE_MAX_PX = 320

const NEW_CHAT_TEXT =
  '新对话在这里，手感不变。想回原来的排布，随时去「我的 → 外观设置 → 界面排布」选「经典」。'

/** Where things moved, for those who knew the classic list. The texts are text keys. */
export const WORKBENCH_TOUR_STEPS = {
  pane: [
    {
      target: '.qc-conv-modgrid',
      text: '老入口搬了新家：画画、做视频、角色、玄学，从会话列表底部搬到左上角——还是原来那四个，一个没少。',
    },
    { target: '.qc-wb-top', text: '搜索会话、收起侧栏，现在都在最上面。' },
    { target: '.qc-wb-new', text: NEW_CHAT_TEXT },
  ],
  drawer: [
    {
      target: '.qc-conv-modgrid',
      text: '老入口搬了新家：画画、做视频、角色、玄学，从列表底部搬到了顶部——还是原来那四个，一个没少。',
    },
    { target: '.qc-wb-new', text: NEW_CHAT_TEXT },
  ],
} as const

type TourVariant = keyof typeof WORKBENCH_TOUR_STEPS

interface WorkbenchTourProps {
  readonly userId: string
  readonly variant: TourVariant
}

export function WorkbenchTour({ userId, variant }: WorkbenchTourProps) {
  // An open drawer is itself something that lies over the page.
  const baseline = variant === 'drawer' ? 1 : 0
  const [isOver, setIsOver] = useState(false)
  const [isShown, setIsShown] = useState(false)

  useEffect(() => {
    if (isOver || isShown) return
    let timer: ReturnType<typeof setTimeout>
    const waitForQuiet = () => {
      clearTimeout(timer)
      timer = setTimeout(() => setIsShown(busyCount() === baseline), WORKBENCH_TOUR_SETTLE_MS)
    }
    waitForQuiet()
    const stopListening = onBusyChange(waitForQuiet)
    return () => {
      stopListening()
      clearTimeout(timer)
    }
  }, [isOver, isShown, baseline])

  if (isOver || !isShown) return null
  const finish = () => {
    markWorkbenchTourSeen(userId)
    setIsOver(true)
  }
  return (
    <ShownTour variant={variant} baseline={baseline} onFinish={finish} onHide={() => setIsShown(false)} />
  )
}

interface ShownTourProps {
  readonly variant: TourVariant
  readonly baseline: number
  readonly onFinish: () => void
  /** Something opened on top: the tour comes back when it is gone. */
  readonly onHide: () => void
}

function ShownTour({ variant, baseline, onFinish, onHide }: ShownTourProps) {
  const { t } = useI18n()
  const steps = WORKBENCH_TOUR_STEPS[variant]
  const [index, setIndex] = useState(0)
  const step = steps[index]
  const isLast = index === steps.length - 1
  const finish = useEffectEvent(onFinish)
  const hide = useEffectEvent(onHide)
  const rect = useTargetRect(step?.target, finish)
  const next = useRef<HTMLButtonElement>(null)

  useEffect(() => {
    beginBusy(WORKBENCH_TOUR_BUSY_KEY)
    const stopWatching = onBusyChange(() => {
      if (busyCount() > baseline + 1) hide()
    })
    const removeBackHandler = pushBackHandler(() => {
      finish()
      return true
    })
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || isComposing(event)) return
      event.preventDefault()
      event.stopImmediatePropagation()
      finish()
    }
    window.addEventListener('keydown', onKeyDown, true)
    return () => {
      window.removeEventListener('keydown', onKeyDown, true)
      removeBackHandler()
      stopWatching()
      endBusy(WORKBENCH_TOUR_BUSY_KEY)
    }
  }, [baseline])

  // biome-ignore lint/correctness/useExhaustiveDependencies: each step is read from its button on
  useEffect(() => next.current?.focus({ preventScroll: true }), [index, rect !== null])

  const host = document.querySelector('.vnext')
  if (!step || !rect || !host) return null
  const goOn = () => (isLast ? onFinish() : setIndex(index + 1))
  const width = Math.min(BUBBLE_MAX_PX, window.innerWidth - 2 * EDGE_PX)
  const left = Math.max(EDGE_PX, Math.min(rect.left, window.innerWidth - width - EDGE_PX))
  return createPortal(
    // biome-ignore lint/a11y/useKeyWithClickEvents: the focused button does the same
    <div
      className="qc-wbtour"
      role="dialog"
      aria-modal="true"
      aria-label={t('工作台搬家导览')}
      onClick={event => event.target === event.currentTarget && goOn()}
    >
      <i
        className="qc-coach-ring"
        style={{
          top: rect.top - RING_PX,
          left: rect.left - RING_PX,
          width: rect.width + 2 * RING_PX,
          height: rect.height + 2 * RING_PX,
        }}
      />
      <div className="qc-coach" style={{ top: rect.bottom + RING_PX + BUBBLE_GAP_PX, left, width }}>
        <p>{t(step.text)}</p>
        <div className="qc-wbtour-foot">
          <span className="qc-wbtour-dots" aria-hidden="true">
            {steps.map(({ target }, place) => (
              <i key={target} className={classes(place === index && 'is-active')} />
            ))}
          </span>
          <Button small variant="text" onClick={onFinish}>
            {t('跳过')}
          </Button>
          <Button ref={next} small onClick={goOn}>
            {t(isLast ? '知道了' : '下一步')}
          </Button>
        </div>
      </div>
    </div>,
    host,
  )
}

/** Where the step's control is; a control that is missing ends the tour. */
function useTargetRect(target: string | undefined, onMissing: () => void): DOMRect | null {
  const [rect, setRect] = useState<DOMRect | null>(null)
  const missing = useEffectEvent(onMissing)
  useLayoutEffect(() => {
    if (!target) return
    const measure = () => {
      const found = document.querySelector(target)
      if (found) setRect(found.getBoundingClientRect())
      else missing()
    }
    measure()
    window.addEventListener('resize', measure)
    return () => window.removeEventListener('resize', measure)
  }, [target])
  return rect
}
