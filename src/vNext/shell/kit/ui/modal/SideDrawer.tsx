/*
 * Draws a modal drawer whose width is a percentage of its container and can be dragged. The width
 * on screen and the width the user settled on are separate states: dragging changes the first,
 * letting go copies it to the second and to the device storage. Each time the drawer is shown, the
 * settled width, or a first width worked out from the container, is clamped to what that container
 * allows. Escape, the overlay and the close button call onClose directly, and the parent then
 * turns open off.
 */
import { X } from 'lucide-react'
import { type PointerEvent, type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { deviceStorage } from '../../../../core/storage/safe'
import { IconButton } from '../buttons'
import { classes } from '../classes'
import { overlayPress } from './overlayPress'
import { Surface } from './Surface'
import './surface.css'
import './drawer.css'
import { useDelayedUnmount } from './useDelayedUnmount'
import { useModalFocusTrap } from './useModalFocusTrap'
import { useSurfacePlace } from './useSurfacePlace'

const DRAWER_DELAY_MS = 200
/**
 * Holds a whole number of percent as text.
 */
const DRAWER_WIDTH_KEY = 'qc.vnext.drawerWidthPct'
const DEFAULT_DRAWER_WIDTH_PCT = 53
/**
 * Lower than the 28% used for narrow containers, since 240px of a container 2400px wide are just
 * 10%. Whether a stored value suits the present container is settled later, by clampWidthPct.
 */
const MIN_STORED_WIDTH_PCT = 10
const MAX_DRAWER_WIDTH_PCT = 88
const MIN_DRAWER_WIDTH_PX = 240
/** Holds the rows of a list without cutting them. */
const ROOMY_DRAWER_WIDTH_PX = 328

/**
 * Missing or unreadable text parses to NaN, which fails both comparisons and gives null, as do
 * numbers out of range: '9' gives null, '12' gives 12.
 */
function storedWidthPct(): number | null {
  const stored = Number.parseFloat(deviceStorage.get(DRAWER_WIDTH_KEY) ?? '')
  return stored >= MIN_STORED_WIDTH_PCT && stored <= MAX_DRAWER_WIDTH_PCT ? stored : null
}

/**
 * Needs no container, so it can serve as the first state before anything is laid out.
 */
export const readDrawerWidthPct = (): number => storedWidthPct() ?? DEFAULT_DRAWER_WIDTH_PCT

/** Half of a phone is too little for a list: until the user drags it, the drawer takes what it needs. */
export function firstDrawerWidthPct(containerWidth: number): number {
  // A container of 400px gives 328 / 400 = 82%, one of 1000px gives 32.8% and so the default of
  // 53%. Below about 373px the result passes 88% and relies on clampWidthPct to cap it. An
  // unmeasured container, width 0, gets the default.
  const roomy = containerWidth > 0 ? (ROOMY_DRAWER_WIDTH_PX / containerWidth) * 100 : 0
  return Math.max(DEFAULT_DRAWER_WIDTH_PCT, roomy)
}

/** 28% of a narrow container, 240px of a wide one. */
export function minDrawerWidthPct(containerWidth: number): number {
  // The two limits meet at about 857px: 400px would give 60% and gets 28%, 1000px gives 24%.
  return containerWidth > 0 ? Math.min(28, (MIN_DRAWER_WIDTH_PX / containerWidth) * 100) : 28
}

/**
 * The lower limit never exceeds 28, so it stays below the upper one and the range is never empty.
 */
const clampWidthPct = (pct: number, containerWidth: number) =>
  Math.min(MAX_DRAWER_WIDTH_PCT, Math.max(minDrawerWidthPct(containerWidth), pct))

export interface SideDrawerProps {
  readonly open: boolean
  readonly onClose: () => void
  readonly title: string
  readonly children: ReactNode
  readonly footer?: ReactNode
}

export function SideDrawer({ open, onClose, title, children, footer }: SideDrawerProps) {
  const { t } = useI18n()
  const panel = useRef<HTMLElement>(null)
  const { mounted, closing } = useDelayedUnmount(open, DRAWER_DELAY_MS)
  const { marker, host, stack } = useSurfacePlace(open, mounted, '.qc-screen, .qc-chat-shell')
  // The width can be measured only once the panel is really in the page, which takes a host as
  // well as mounted.
  const isShown = mounted && host !== undefined
  useModalFocusTrap(open, panel, onClose, isShown)
  const { widthPct, resizer } = useDrawerWidth(panel, isShown)

  const state = closing && 'is-closing'
  return (
    <Surface marker={marker} host={host} mounted={mounted}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape and the close button do the same */}
      <div className={classes('qc-sheet-overlay', state)} style={stack} onClick={overlayPress(onClose)} />
      <section
        ref={panel}
        className={classes('qc-drawer', state)}
        style={{ ...stack, width: `${widthPct}%` }}
        role="dialog"
        aria-modal="true"
        aria-label={title}
        tabIndex={-1}
      >
        <header className="qc-drawer-head">
          {title}
          <IconButton label={t('关闭')} onClick={onClose}>
            <X size={20} className="qc-icon" />
          </IconButton>
        </header>
        <div className="qc-drawer-body">{children}</div>
        {footer && <footer className="qc-drawer-foot">{footer}</footer>}
        {/* biome-ignore lint/a11y/useSemanticElements: a rule cannot hold the grip */}
        <div
          className="qc-drawer-resizer"
          role="separator"
          aria-orientation="vertical"
          aria-label={t('拖动调整会话栏宽度')}
          aria-valuenow={Math.round(widthPct)}
          {...resizer}
        >
          <span className="qc-drawer-resizer-pill" />
        </div>
      </section>
    </Surface>
  )
}

function useDrawerWidth(panel: RefObject<HTMLElement | null>, isShown: boolean) {
  // Passed as a function, so the storage is read on the first render only.
  const [widthPct, setWidthPct] = useState(readDrawerWidthPct)
  // Null until there is a valid stored width or a finished drag; as long as it is null, the width
  // follows the container at each showing.
  const [chosenPct, setChosenPct] = useState(storedWidthPct)
  // Where the pointer and the width were when the drag began; null while none is running.
  const start = useRef<{ x: number; pct: number } | null>(null)
  // The percentage in the style refers to the element the panel is positioned in, so that one is
  // measured. Without a panel it is 0.
  const containerWidth = () => panel.current?.offsetParent?.clientWidth ?? 0

  // A layout effect, so that the corrected width is in place before the browser paints the drawer.
  useLayoutEffect(() => {
    if (!isShown) return
    const width = panel.current?.offsetParent?.clientWidth ?? 0
    // In a container of 400px, no choice gives 82%, and a stored 12% is raised to 28%. The stored
    // value itself stays as it is.
    setWidthPct(clampWidthPct(chosenPct ?? firstDrawerWidthPct(width), width))
  }, [isShown, chosenPct, panel])

  const onPointerDown = (event: PointerEvent<HTMLElement>) => {
    start.current = { x: event.clientX, pct: widthPct }
    try {
      event.currentTarget.setPointerCapture(event.pointerId)
    } catch {
      // The pointer may be gone already; the drag then ends where it began.
    }
  }

  const onPointerMove = (event: PointerEvent) => {
    const width = containerWidth()
    // A width of 0 would make the division below meaningless.
    if (!start.current || width <= 0) return
    // 40px to the right in a container of 400px add 10 points. Counting from the start of the drag
    // rather than from the last move keeps the edge with the pointer after it has run past a limit
    // and come back.
    const moved = ((event.clientX - start.current.x) / width) * 100
    setWidthPct(clampWidthPct(start.current.pct + moved, width))
  }

  const onPointerEnd = () => {
    if (!start.current) return
    start.current = null
    // Keeps the exact width for this drawer, so it does not jump on release; the storage gets the
    // rounded one.
    setChosenPct(widthPct)
    deviceStorage.set(DRAWER_WIDTH_KEY, String(Math.round(widthPct)))
  }

  return {
    widthPct,
    resizer: { onPointerDown, onPointerMove, onPointerUp: onPointerEnd, onPointerCancel: onPointerEnd },
  }
}
