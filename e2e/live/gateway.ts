import type { Page } from '@playwright/test'

/**
 * A gateway that gives up right after the backend has acted: the next write is carried out, but the page gets a 502
 * without a word of the backend. Answers what was lost.
 */
export async function loseNextAnswer(page: Page): Promise<string[]> {
  const lost: string[] = []
  await page.route('**/app/v1/**', async route => {
    const request = route.request()
    const path = new URL(request.url()).pathname
    if (request.method() === 'GET' || path.includes('/auth/') || lost.length > 0) return route.fallback()
    lost.push(`${request.method()} ${path}`)
    await route.fetch()
    await route.fulfill({ status: 502, contentType: 'text/html', body: '<html>Bad gateway</html>' })
  })
  return lost
}
