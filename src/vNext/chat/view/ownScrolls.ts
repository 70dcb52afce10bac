import { prefersReducedMotion } from '../../shell/kit/ui'

/** A smooth scroll that has not moved for so long never will. */
const GLIDE_CHECK_MS = 120
const THROWN_BACK_MS = 500
const SAME_PLACE_PX = 2

/** The scrolls that the page makes in a region, told from those of its reader. */
export function createOwnScrolls(region: HTMLElement, onGlided: () => void) {
  /** Where the last one leads or has led. */
  let ownTop: number | null = null
  /** The region has yet to tell of it; the browser may have corrected it by then. */
  let isAwaited = false
  let movedAt = Number.NEGATIVE_INFINITY
  let isGliding = false
  let glideCheck: ReturnType<typeof setTimeout> | undefined

  const moveTo = (top: number) => {
    const before = region.scrollTop
    region.scrollTop = top
    isGliding = false
    movedAt = performance.now()
    // The region stops at its ends, and tells of no scroll that led nowhere; one that led here may still be told of.
    if (region.scrollTop !== before) {
      ownTop = region.scrollTop
      isAwaited = true
    } else if (ownTop !== before) ownTop = null
  }

  const endGlide = () => {
    if (!isGliding) return
    isGliding = false
    onGlided()
  }
  region.addEventListener('scrollend', endGlide)

  /** Not every browser tells when a glide has ended, and its way may have become shorter than it was to be. */
  const watchGlide = (target: number, start: number) => {
    clearTimeout(glideCheck)
    glideCheck = setTimeout(() => {
      if (!isGliding) return
      if (Math.abs(region.scrollTop - start) >= SAME_PLACE_PX) return watchGlide(target, region.scrollTop)
      moveTo(target)
      onGlided()
    }, GLIDE_CHECK_MS)
  }

  return {
    isGliding: () => isGliding,
    moveTo,

    glideTo(target: number) {
      clearTimeout(glideCheck)
      const start = region.scrollTop
      const top = Math.max(0, Math.min(target, region.scrollHeight - region.clientHeight))
      if (Math.abs(top - start) <= SAME_PLACE_PX) return
      if (prefersReducedMotion()) return moveTo(top)
      ownTop = top
      isGliding = true
      region.scrollTo({ top, behavior: 'smooth' })
      watchGlide(top, start)
    },

    /** Whether the scroll that the region tells of is one of them; to be asked once for each. */
    include(top: number): boolean {
      const isThere = ownTop !== null && Math.abs(top - ownTop) <= SAME_PLACE_PX
      const isOwn = isThere || isAwaited || isGliding
      isAwaited = false
      if (isThere) endGlide()
      else if (!isGliding) ownTop = null
      return isOwn
    },

    /** WebKit may throw a region that has just become longer than its view back to its beginning. */
    isThrownBack: (top: number, before: number): boolean =>
      top === 0 && before > 0 && performance.now() - movedAt < THROWN_BACK_MS,

    /** The reader has taken over. */
    forget() {
      movedAt = Number.NEGATIVE_INFINITY
      ownTop = null
      isAwaited = false
      isGliding = false
    },

    stop() {
      clearTimeout(glideCheck)
      region.removeEventListener('scrollend', endGlide)
    },
  }
}
