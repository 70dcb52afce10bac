import { SHORT_AREA_PX, visibleArea } from '../../../shell/kit/device/visibleArea'
import { fitComposerHeight } from '../../composer/fitComposerHeight'

interface Place {
  readonly top: number
  readonly height: number
}

/** What the on-screen keyboard leaves free of the chat, as seen from the shell. */
export function visibleChat(shell: Place, area: Place, windowHeight: number): Place {
  const free = area.top + area.height - Math.max(shell.top, area.top)
  return {
    // An iPhone pushes the page up for its keyboard, and leaves it there when the chat has made room.
    top: Math.max(0, area.top - shell.top),
    height: Math.max(0, Math.min(free, shell.height || windowHeight)),
  }
}

/** Keeps the visible part on the shell, where the styles and the composer find it. */
export function trackChatViewport(
  shell: HTMLElement,
  findTextBox: () => HTMLTextAreaElement | null,
): () => void {
  const screen = window.visualViewport
  let frame = 0

  const measure = () => {
    frame = 0
    const place = { top: shell.getBoundingClientRect().top, height: shell.clientHeight }
    const { top, height } = visibleChat(place, visibleArea(), window.innerHeight)
    shell.dataset.visibleHeight = String(height)
    shell.classList.toggle('is-short-viewport', height > 0 && height < SHORT_AREA_PX)
    shell.style.setProperty('--qc-chat-visible-height', `${height}px`)
    shell.style.setProperty('--qc-chat-visible-top', `${top}px`)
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
