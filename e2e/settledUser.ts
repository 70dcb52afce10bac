import type { BrowserContext } from '@playwright/test'
import { demoUser } from '../src/vNext/core/demo/session'

/** The demo's user as someone who has been here before: nothing is explained any more. */
export async function skipIntroductions(context: BrowserContext): Promise<void> {
  await context.addInitScript(userId => {
    const now = String(Date.now())
    localStorage.setItem('qc.vnext.minor-notice-ack.v1', now)
    localStorage.setItem(`qc.onboarding.done.${userId}`, now)
    localStorage.setItem(`qc.onboarding.coach.home.${userId}`, 'done')
    localStorage.setItem(`qc.onboarding.quiet.${userId}`, '1')
  }, demoUser.id)
}
