const ANSWER_LIMIT_MS = 8000

let asking: Promise<boolean> | null = null

/**
 * Whether the server hands out this page right now. Without it a reload would put the browser's own "no
 * internet" page in place of the application. Whoever asks meanwhile shares the request.
 */
export function isPageServed(): Promise<boolean> {
  asking ??= askForPage().finally(() => {
    asking = null
  })
  return asking
}

async function askForPage(): Promise<boolean> {
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), ANSWER_LIMIT_MS)
  // The page's own address holds in a folder and in the phone shell too.
  const [address = ''] = location.href.split('#')
  try {
    const response = await fetch(address, { cache: 'no-store', signal: abort.signal })
    // A hotel's sign-in page and a gateway's "try later" answer too, but with another page.
    const isServed = /\bid=["']?root\b/.test(await response.text())
    if (isServed) await fetchPreloadsAgain(abort.signal)
    return isServed
  } catch {
    return false
  } finally {
    clearTimeout(timer)
  }
}

/**
 * WebKit never asks again for a file whose preload has failed, not even after a reload, unless something else
 * has fetched it since.
 */
async function fetchPreloadsAgain(signal: AbortSignal): Promise<void> {
  const links = globalThis.document?.querySelectorAll<HTMLLinkElement>('link[rel$="preload"]') ?? []
  await Promise.all(Array.from(links, ({ href }) => fetch(href, { signal }).catch(() => null)))
}
