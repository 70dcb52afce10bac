import { fitComposerHeight } from '../../composer/fitComposerHeight'

const SHORT_VIEWPORT_PX = 360

interface Viewport {
  readonly top: number
  readonly height: number
}

interface Shell {
  readonly top: number
  readonly height: number
}

/** What the on-screen keyboard leaves free of the chat. */
export function visibleChatHeight(shell: Shell, viewport: Viewport, windowHeight: number): number {
  const free = viewport.top + viewport.height - Math.max(shell.top, viewport.top)
  return Math.max(0, Math.min(free, shell.height || windowHeight))
}

/** Keeps the visible height on the shell, where the styles and the composer find it. */
export function trackChatViewport(
  shell: HTMLElement,
  findTextBox: () => HTMLTextAreaElement | null,
): () => void {
  const screen = window.visualViewport
  let frame = 0

  const measure = () => {
    frame = 0
    const viewport = { top: screen?.offsetTop ?? 0, height: screen?.height ?? window.innerHeight }
    const place = { top: shell.getBoundingClientRect().top, height: shell.clientHeight }
    const height = visibleChatHeight(place, viewport, window.innerHeight)
    shell.dataset.visibleHeight = String(height)
    shell.classList.toggle('is-short-viewport', height > 0 && height < SHORT_VIEWPORT_PX)
    shell.style.setProperty('--qc-chat-visible-height', `${height}px`)
    const textBox = findTextBox()
    if (textBox) fitComposerHeight(textBox)
  }
  const measureSoon = () => {
    frame ||= requestAnimationFrame(measure)
  }

  const sizes = typeof ResizeObserver === 'undefined' ? undefined : new ResizeObserver(measureSoon)
  sizes?.observe(shell)
  const textBoxFrame = findTextBox()?.parentElement
  if (textBoxFrame) sizes?.observe(textBoxFrame)

  // Text size and theme change the height of a line without resizing the shell.
  const page = shell.closest('.vnext')
  const looks = new MutationObserver(measureSoon)
  if (page && page !== shell) {
    looks.observe(page, { attributes: true, attributeFilter: ['style', 'class', 'data-font'] })
  }

  const sources = [
    [window, 'resize'],
    [window, 'orientationchange'],
    [screen, 'resize'],
    [screen, 'scroll'],
  ] as const
  for (const [target, event] of sources) target?.addEventListener(event, measureSoon)
  measureSoon()

  return () => {
    cancelAnimationFrame(frame)
    sizes?.disconnect()
    looks.disconnect()
    for (const [target, event] of sources) target?.removeEventListener(event, measureSoon)
  }
}
