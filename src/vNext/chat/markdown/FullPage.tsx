import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { useModalFocusTrap } from '../../shell/kit/ui'
import { Surface } from '../../shell/kit/ui/modal/Surface'
import { useSurfacePlace } from '../../shell/kit/ui/modal/useSurfacePlace'

interface FullPageProps {
  readonly className: string
  readonly label: string
  readonly onClose: () => void
  readonly closesOnBackdrop?: boolean
  readonly children: ReactNode
}

/** A layer over the whole page, which does not scroll meanwhile. */
export function FullPage({ className, label, onClose, closesOnBackdrop = false, children }: FullPageProps) {
  const panel = useRef<HTMLDivElement>(null)
  const { marker, host, stack } = useSurfacePlace(true, true, '.vnext')
  useModalFocusTrap(true, panel, onClose, host !== undefined)

  useLayoutEffect(() => {
    const { overflow } = document.body.style
    document.body.style.overflow = 'hidden'
    return () => {
      document.body.style.overflow = overflow
    }
  }, [])

  return (
    <Surface marker={marker} host={host} mounted>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: Escape and the close button do the same */}
      <div
        ref={panel}
        className={className}
        style={stack}
        role="dialog"
        aria-modal="true"
        aria-label={label}
        tabIndex={-1}
        onClick={event => closesOnBackdrop && event.target === event.currentTarget && onClose()}
      >
        {children}
      </div>
    </Surface>
  )
}
