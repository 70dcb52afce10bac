import { loadNativeSse } from '../../../core/device/nativeSse'
import { isNativeRuntime } from '../../../core/device/platform'

const SETTLED_MS = 360
const MIN_VISIBLE_ALPHA = 0.5
/** Perceived brightness, 0 to 255, below which white signs read better than black ones. */
const DARK_BELOW = 140

interface CssColor {
  readonly red: number
  readonly green: number
  readonly blue: number
  readonly alpha: number
}

/** Colours the phone's status bar; nothing happens in a browser. */
export function setNativeStatusBarStyle(darkBackground: boolean, hex?: string): void {
  if (!isNativeRuntime()) return
  const color = hex && /^#[\da-f]{6}$/i.test(hex) ? { color: hex.toLowerCase() } : {}
  loadNativeSse()
    .then(shell => shell.setStatusBarStyle?.({ style: darkBackground ? 'light' : 'dark', ...color }))
    .catch(() => {
      // The bar keeps its colour.
    })
}

/** Keeps the phone's status bar in the colour of what lies at the top of the page. */
export function startStatusBarSync(): () => void {
  if (!isNativeRuntime()) return () => {}
  let frame = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  const cancel = () => {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
  }
  const schedule = () => {
    cancel()
    frame = requestAnimationFrame(syncStatusBarToPage)
    // Once more when a page turn or a change of theme has run out.
    timer = setTimeout(syncStatusBarToPage, SETTLED_MS)
  }

  const observer = new MutationObserver(schedule)
  observer.observe(document.documentElement, {
    attributeFilter: ['data-theme', 'data-palette', 'data-world', 'class'],
  })
  window.addEventListener('hashchange', schedule)
  schedule()
  return () => {
    observer.disconnect()
    window.removeEventListener('hashchange', schedule)
    cancel()
  }
}

function syncStatusBarToPage() {
  const style = classifyStatusBarColor(sampleTopBackground())
  if (style) setNativeStatusBarStyle(style.darkBackground, style.hex)
}

/** The first background that covers the top of the page, from the element there outwards. */
function sampleTopBackground(): string | null {
  const x = Math.max(1, Math.floor(window.innerWidth / 2))
  for (let element = document.elementFromPoint(x, 2); element; element = element.parentElement) {
    const color = getComputedStyle(element).backgroundColor
    if ((parseCssColor(color)?.alpha ?? 0) >= MIN_VISIBLE_ALPHA) return color
  }
  return null
}

export function classifyStatusBarColor(
  color: string | null,
): { readonly darkBackground: boolean; readonly hex: string } | null {
  const parsed = color === null ? null : parseCssColor(color)
  if (!parsed) return null
  const { red, green, blue } = parsed
  const hex = [red, green, blue].map(channel =>
    Math.round(Math.min(255, Math.max(0, channel)))
      .toString(16)
      .padStart(2, '0'),
  )
  return { darkBackground: 0.299 * red + 0.587 * green + 0.114 * blue < DARK_BELOW, hex: `#${hex.join('')}` }
}

/** Reads `rgb(…)` and `rgba(…)`, the forms in which browsers answer a computed colour. */
export function parseCssColor(text: string): CssColor | null {
  const inner = /^rgba?\(([^)]*)\)$/i.exec(text.trim())?.[1]
  const parts = inner?.split(/[\s,/]+/).filter(Boolean) ?? []
  if (parts.length < 3 || parts.length > 4) return null
  const [red = Number.NaN, green = Number.NaN, blue = Number.NaN] = parts.map(Number)
  const opacity = parts[3] ?? '1'
  const alpha = opacity.endsWith('%') ? Number(opacity.slice(0, -1)) / 100 : Number(opacity)
  return [red, green, blue, alpha].every(Number.isFinite) ? { red, green, blue, alpha } : null
}
