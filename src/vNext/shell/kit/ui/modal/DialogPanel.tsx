import { X } from 'lucide-react'
import { type CSSProperties, type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { IconButton } from '../buttons'
import { classes } from '../classes'
import { overlayPress } from './overlayPress'
import { Surface } from './Surface'
import './surface.css'
import './dialog.css'
import { useDelayedUnmount } from './useDelayedUnmount'
import { noop, useModalFocusTrap } from './useModalFocusTrap'
import { useSurfacePlace } from './useSurfacePlace'

const DIALOG_DELAY_MS = 160

interface DialogContent {
  readonly title: string
  readonly children: ReactNode
  readonly footer?: ReactNode
  readonly error?: string | undefined
}

export interface DialogPanelProps extends DialogContent {
  readonly open: boolean
  readonly onClose: () => void
  /** In pixels; narrower screens win. */
  readonly width?: number
  /** False: no close button, and neither tap, back nor Escape close it. */
  readonly dismissible?: boolean
  /** Closing is blocked for now; the close button stays in sight. */
  readonly closeDisabled?: boolean
  /** On the panel: `is-editor` makes a long form fill a phone. */
  readonly className?: string
}

/** A dialog that closes whenever it is asked to. */
export function DialogPanel({
  open,
  onClose,
  width = 460,
  dismissible = true,
  closeDisabled = false,
  className,
  ...content
}: DialogPanelProps) {
  const { t } = useI18n()
  const panel = useRef<HTMLElement>(null)
  const { mounted, closing } = useDelayedUnmount(open, DIALOG_DELAY_MS)
  const { marker, host, stack } = useSurfacePlace(open, mounted, '.vnext')
  const besidePage = useSpaceBesidePage(marker, mounted)
  const canClose = dismissible && !closeDisabled
  useModalFocusTrap(open, panel, canClose ? onClose : noop, mounted && host !== undefined)
  const { title, children, footer, error } = useLastOpenContent(open, content)

  const state = closing && 'is-closing'
  return (
    <Surface marker={marker} host={host} mounted={mounted}>
      <div className={classes('qc-dialog-layer', state)} style={{ ...stack, ...besidePage }}>
        {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape and the close button do the same */}
        <div
          className={classes('qc-dialog-overlay', state)}
          onClick={canClose ? overlayPress(onClose) : undefined}
        />
        <section
          ref={panel}
          className={classes('qc-dialog', state, className)}
          style={{ '--width': `${width}px` } as CSSProperties}
          role="dialog"
          aria-modal="true"
          aria-label={title}
          tabIndex={-1}
        >
          <header className="qc-sheet-head">
            <h2 className="qc-sheet-title">{title}</h2>
            {dismissible && (
              <IconButton label={t('关闭')} disabled={closeDisabled} onClick={onClose}>
                <X size={20} className="qc-icon" />
              </IconButton>
            )}
          </header>
          <div className="qc-dialog-body">{children}</div>
          {error && (
            <p className="qc-dialog-error" role="alert">
              {error}
            </p>
          )}
          {footer && <footer className="qc-dialog-foot">{footer}</footer>}
        </section>
      </div>
    </Surface>
  )
}

/** A dialog covers the window, but stands over its page, as sheets do: not over the navigation and lists beside it. */
function useSpaceBesidePage(
  marker: RefObject<HTMLElement | null>,
  mounted: boolean,
): CSSProperties | undefined {
  const [space, setSpace] = useState<CSSProperties>()
  useLayoutEffect(() => {
    const page = mounted && marker.current?.closest('.qc-screen')?.getBoundingClientRect()
    if (!page) return
    const right = window.innerWidth - page.right
    setSpace({ '--beside-left': `${page.left}px`, '--beside-right': `${right}px` } as CSSProperties)
  }, [marker, mounted])
  return space
}

/** Callers often empty their state as they close; the dialog leaves with what it last said. */
function useLastOpenContent(open: boolean, content: DialogContent): DialogContent {
  const last = useRef(content)
  useLayoutEffect(() => {
    if (open) last.current = content
  })
  return open ? content : last.current
}
