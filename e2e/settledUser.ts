import type { BrowserContext } from '@playwright/test'
import { demoUser } from '../src/vNext/core/demo/session'

/** The demo's user as someone who has been here before: nothing is explained or announced any more. */
export async function skipIntroductions(context: BrowserContext): Promise<void> {
  await context.addInitScript(userId => {
    const now = String(Date.now())
    localStorage.setItem('qc.vnext.minor-notice-ack.v1', now)
    localStorage.setItem(`qc.onboarding.done.${userId}`, now)
    localStorage.setItem(`qc.onboarding.coach.home.${userId}`, 'done')
    localStorage.setItem(`qc.onboarding.quiet.${userId}`, '1')
    localStorage.setItem('qc.inbox.noticesAfter', new Date().toISOString())

    // A test that replaces operations itself may bring announcements of its own.
    let replaced = window.qcReplaceOperations
    Object.defineProperty(window, 'qcReplaceOperations', {
      get: (): typeof replaced => api => {
        const own = replaced?.(api)
        return { ...own, announcements: { unacked: async () => [], ...own?.announcements } }
      },
      set: (next: typeof replaced) => {
        replaced = next
      },
    })
  }, demoUser.id)
}
