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
    return /\bid=["']?root\b/.test(await response.text())
  } catch {
    return false
  } finally {
    clearTimeout(timer)
  }
}
