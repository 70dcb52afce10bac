import { isNativeApp } from '../../core/device/platform'
import { translate } from '../../core/i18n/translate'
import { type BrowserOpen, shellBrowserOpen } from './payBrowser'

export interface PayWindowOpeners {
  readonly open: (address: string, target: string) => Window | null
  /** Only in the phone shell, which shows the page over the app. */
  readonly browserOpen?: BrowserOpen
}

export function payWindowOpeners(): PayWindowOpeners {
  const browserOpen = shellBrowserOpen()
  return {
    open: (address, target) => window.open(address, target),
    ...(browserOpen && { browserOpen }),
  }
}

/** Keeps the payment page from reaching back into the application. */
export function clearWindowOpener(opened: Window | null): void {
  try {
    if (opened) opened.opener = null
  } catch {
    // The window already shows another site, which has no way back either.
  }
}

/**
 * The window for a payment page whose address is still to be asked for; null when the browser blocked it.
 * Call it inside the press and before the request: browsers block a window that opens later.
 */
export function openBlankPayWindow(openers: PayWindowOpeners = payWindowOpeners()): Window | null {
  return openTab('', openers)
}

/** What to say where a payment page did not open. */
export const payPageFailure = (): string =>
  isNativeApp() ? '支付页面没能打开，请再试一次' : '浏览器拦住了新窗口，请允许本站弹出窗口后重试'

/** The shell's browser takes a moment to cover the button that opens it. */
const SECOND_PRESS_MS = 1000
let lastOpened: { readonly url: string; readonly at: number } | null = null

function isSecondPress(url: string): boolean {
  const at = performance.now()
  if (lastOpened?.url === url && at - lastOpened.at < SECOND_PRESS_MS) return true
  lastOpened = { url, at }
  return false
}

/**
 * Opens a payment page, in the window opened for it if there is one; false when no page could be opened. The
 * phone shell's browser may answer only when it is closed: if it refuses, `onRefused` is called later.
 */
export function openPayUrl(
  url: string,
  preopenedWindow: Window | null = null,
  onRefused: () => void = () => {},
  openers: PayWindowOpeners = payWindowOpeners(),
): boolean {
  // A script address would run with the rights of this page.
  if (!isWebAddress(url)) {
    closeWindow(preopenedWindow)
    return false
  }
  if (openers.browserOpen) {
    if (isSecondPress(url)) return true
    openers.browserOpen({ url }).catch(() => {
      lastOpened = null
      // Never before the caller has dealt with the answer below.
      setTimeout(onRefused)
    })
    return true
  }
  if (preopenedWindow && !preopenedWindow.closed) {
    try {
      preopenedWindow.location.replace(url)
      preopenedWindow.focus()
      return true
    } catch {
      closeWindow(preopenedWindow)
    }
  }
  return openTab(url, openers) !== null
}

/**
 * Asks for a payment page and shows it, in a window that opens at once: call it inside the press. The window
 * goes again when there is no page to show.
 */
export async function askForPayPage<Answer extends { readonly payUrl: string }>(
  ask: () => Promise<Answer>,
  onRefused: (answer: Answer) => void,
): Promise<Answer & { readonly opened: boolean }> {
  const payWindow = isNativeApp() ? null : openBlankPayWindow()
  if (payWindow) sayWhatComes(payWindow)
  try {
    const answer = await ask()
    return { ...answer, opened: openPayUrl(answer.payUrl, payWindow, () => onRefused(answer)) }
  } catch (error) {
    closeWindow(payWindow)
    throw error
  }
}

/** On a phone the window covers the application, and looks broken while it is white. */
function sayWhatComes(payWindow: Window): void {
  try {
    const { documentElement, body } = payWindow.document
    documentElement.style.colorScheme = 'light dark'
    body.style.cssText = 'margin: 30vh 1em; font: clamp(16px, 5vw, 48px) system-ui; text-align: center'
    body.textContent = payWindow.document.title = translate('正在打开支付页面…')
  } catch {
    // Then it stays white.
  }
}

const isWebAddress = (url: string): boolean =>
  URL.canParse(url) && ['https:', 'http:'].includes(new URL(url).protocol)

function openTab(address: string, openers: PayWindowOpeners): Window | null {
  try {
    const opened = openers.open(address, '_blank')
    clearWindowOpener(opened)
    return opened
  } catch {
    // Some browsers throw where others answer with no window.
    return null
  }
}

function closeWindow(opened: Window | null): void {
  try {
    opened?.close()
  } catch {
    // The user can close it.
  }
}
