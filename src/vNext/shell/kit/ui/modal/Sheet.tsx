/*
 * Draws a modal panel with a grip, a scroll body and an optional foot, and leaves it in the page
 * for a moment after closing. Escape, a press on the overlay, the close button and a downward drag
 * end in the same requestClose, which asks first when the sheet is dirty and otherwise calls
 * onClose. The parent owns the open flag: nothing here hides the sheet before that flag turns
 * false. The drag writes its position straight into the panel's inline style, so following a
 * finger causes no render.
 */
import { X } from 'lucide-react'
import {
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useRef,
} from 'react'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { IconButton } from '../buttons'
import { classes } from '../classes'
import { moveInMenu } from '../menuKeys'
import { DiscardQuestion, useDiscardQuestion } from './DiscardQuestion'
import { overlayPress } from './overlayPress'
import { Surface } from './Surface'
import './surface.css'
import './sheet.css'
import { useDelayedUnmount } from './useDelayedUnmount'
import { useHeldTop } from './useHeldTop'
import { noop, useModalFocusTrap } from './useModalFocusTrap'
import { useSheetFit } from './useSheetFit'
import { useSurfacePlace } from './useSurfacePlace'

/**
 * How long the sheet stays mounted with the is-closing class after open turns false.
 */
const SHEET_DELAY_MS = 200
/**
 * The drag has to exceed this: 90 pixels let the sheet return, 91 close it.
 */
const SHEET_DISMISS_DRAG_PX = 90
const DRAG_RETURN = 'transform 180ms ease-out'

export interface SheetProps {
  readonly open: boolean
  readonly onClose: () => void
  readonly title: string
  readonly children: ReactNode
  readonly footnote?: ReactNode
  /** False: no close button, no grabber, and neither tap, drag, back nor Escape close it. */
  readonly dismissible?: boolean
  /** Closing is blocked for now; the close button stays in sight. */
  readonly closeDisabled?: boolean
  /**
   * Shown in the head even where the sheet is not dismissible and has no close button.
   */
  readonly headerExtra?: ReactNode
  /** Closing it, or leaving the page, first asks whether unsaved input may go. */
  readonly dirty?: boolean
}

export function Sheet({
  open,
  onClose,
  title,
  children,
  footnote,
  dismissible = true,
  closeDisabled = false,
  headerExtra,
  dirty = false,
}: SheetProps) {
  const { t } = useI18n()
  const panel = useRef<HTMLElement>(null)
  // mounted outlasts open by the delay, so what follows must tell the two apart: the discard
  // question goes by open, the fitting to the screen by isShown.
  const { mounted, closing } = useDelayedUnmount(open, SHEET_DELAY_MS)
  const { marker, host, stack } = useSurfacePlace(open, mounted, '.qc-screen, .qc-dialog-layer, .vnext')
  const isShown = mounted && host !== undefined

  // Both flags bar closing; only dismissible also decides whether the close button is there at
  // all.
  const canDismiss = dismissible && !closeDisabled
  // closeDisabled doubles as the sign that input is being sent. A wish to leave the page is then
  // kept without a question: it is carried out if the sheet closes or is no longer dirty, and
  // dropped if closeDisabled ends with the input still unsaved.
  const discard = useDiscardQuestion(open, dirty, onClose, closeDisabled)
  const { requestClose } = discard
  // The trap gets noop rather than being switched off, so that Escape and the back action are
  // still taken by this sheet and do not reach what lies below.
  useModalFocusTrap(open, panel, canDismiss ? requestClose : noop, isShown)
  const isShort = useSheetFit(panel, isShown)
  useHeldTop(panel, isShown)
  const drag = useDragToDismiss(panel, canDismiss, requestClose)

  const state = closing && 'is-closing'
  return (
    <>
      <Surface marker={marker} host={host} mounted={mounted}>
        {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape and the close button do the same */}
        <div
          className={classes('qc-sheet-overlay', state)}
          style={stack}
          onClick={canDismiss ? overlayPress(requestClose) : undefined}
        />
        <section
          ref={panel}
          className={classes('qc-sheet', state, isShort && 'is-short-viewport')}
          style={stack}
          role="dialog"
          aria-modal="true"
          aria-label={title}
          tabIndex={-1}
          onKeyDown={moveInOwnMenu}
        >
          <div className="qc-sheet-grip" {...drag}>
            {canDismiss && <div className="qc-sheet-grabber" />}
            <header className="qc-sheet-head">
              <h2 className="qc-sheet-title">{title}</h2>
              {(headerExtra || dismissible) && (
                <div className="qc-sheet-head-actions">
                  {headerExtra}
                  {dismissible && (
                    <IconButton label={t('关闭')} disabled={closeDisabled} onClick={requestClose}>
                      <X size={20} className="qc-icon" />
                    </IconButton>
                  )}
                </div>
              )}
            </header>
          </div>
          <div className="qc-sheet-body">{children}</div>
          {footnote && <footer className="qc-sheet-foot">{footnote}</footer>}
        </section>
      </Surface>
      <DiscardQuestion {...discard} />
    </>
  )
}

/** Some sheets are menus; the focus is still on the sheet itself when the first arrow key comes. */
function moveInOwnMenu(event: KeyboardEvent<HTMLElement>) {
  // Keys typed elsewhere in the sheet, say in a field beside the menu, are left alone: only the
  // sheet itself or something inside the menu counts.
  const { target, currentTarget: sheet } = event
  const menu = sheet.querySelector('[role="menu"]')
  const isMeant = target === sheet || (target instanceof Node && menu?.contains(target))
  // A menu that opened over the sheet has moved already.
  if (isMeant && !event.defaultPrevented) moveInMenu(event, menu)
}

/** Handlers for the grip: a finger pulls the sheet down, and far enough means closing it. */
function useDragToDismiss(
  panel: RefObject<HTMLElement | null>,
  canDismiss: boolean,
  requestClose: () => void,
) {
  // Null means that no drag is running; moves and ends are then ignored.
  const startY = useRef<number | null>(null)
  // The pending removal of the inline styles after a sheet has slid back.
  const returned = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(returned.current), [])

  // Counts downwards only. From a start at 100, a pointer at 250 gives 150 and one at 80 gives 0,
  // so the sheet cannot be pulled up.
  const distance = (event: PointerEvent) => Math.max(0, event.clientY - (startY.current ?? event.clientY))
  const moveTo = (transform: string, transition: string) => {
    if (panel.current) Object.assign(panel.current.style, { transform, transition })
  }

  const onPointerDown = (event: PointerEvent<HTMLElement>) => {
    // A press on a control in the head must stay a press: capturing the pointer would send its
    // further events to the grip instead.
    const isControl =
      event.target instanceof Element && event.target.closest('button, a, input, textarea, select') !== null
    if (!canDismiss || event.pointerType === 'mouse' || isControl) return
    // A reset left over from the last drag would wipe the transform in the middle of this one.
    clearTimeout(returned.current)
    startY.current = event.clientY
    try {
      // With the capture, moves keep arriving when the finger slides off the grip.
      event.currentTarget.setPointerCapture(event.pointerId)
    } catch {
      // The pointer may be gone already; the drag then ends where it began.
    }
  }

  const onPointerMove = (event: PointerEvent) => {
    if (startY.current !== null) moveTo(`translateY(${distance(event)}px)`, 'none')
  }

  const onPointerEnd = (event: PointerEvent) => {
    if (startY.current === null) return
    // Has to be read before startY is cleared, as the distance is 0 without a start.
    const isFarEnough = distance(event) > SHEET_DISMISS_DRAG_PX
    startY.current = null
    if (isFarEnough) {
      // The sheet goes back to its place before the request, because it may stay open beneath the
      // question about unsaved input.
      moveTo('', '')
      requestClose()
      return
    }
    // An explicit zero gives the transition an end to run to.
    moveTo('translateY(0)', DRAG_RETURN)
    // The 200 ms outlast the 180 ms of the slide; after that the stylesheet has transform and
    // transition to itself again.
    returned.current = setTimeout(() => moveTo('', ''), 200)
  }

  // A cancelled pointer takes the same end as a lifted one, so startY never stays set after
  // either.
  return { onPointerDown, onPointerMove, onPointerUp: onPointerEnd, onPointerCancel: onPointerEnd }
}
