import { type CSSProperties, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { busyCount } from '../../../../core/flags/busy'

interface SurfacePlace {
  /** Belongs on a hidden element that stays where the surface was written. */
  readonly marker: RefObject<HTMLSpanElement | null>
  /** Where the surface is shown: an element, null for "right here", undefined until it was looked up. */
  readonly host: Element | null | undefined
  /** How many surfaces were open when this one opened. */
  readonly stack: CSSProperties
}

/** Lifts a surface out of scrolling or moving parents into the nearest element that can hold it. */
export function useSurfacePlace(open: boolean, mounted: boolean, hostSelector: string): SurfacePlace {
  const marker = useRef<HTMLSpanElement>(null)
  const [host, setHost] = useState<Element | null>()
  const [wasOpen, setWasOpen] = useState(open)
  const [level, setLevel] = useState(busyCount)

  // Read on each opening: a sheet written into a page long before it opens must still lie on top.
  if (open !== wasOpen) {
    setWasOpen(open)
    if (open) setLevel(busyCount())
  }

  useLayoutEffect(() => {
    if (mounted) setHost(marker.current?.closest(hostSelector) ?? null)
  }, [mounted, hostSelector])

  return { marker, host, stack: { '--stack': level } as CSSProperties }
}
