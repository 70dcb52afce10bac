// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, it } from 'vitest'
import { demoUser } from '../../core/demo/session'
import { navigateTo } from '../kit/routing/route'
import { useHashRoute } from '../kit/routing/useHashRoute'
import { useSignInRedirect } from './sessionEffects'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

function Root({ isSignedIn }: { isSignedIn: boolean }) {
  useSignInRedirect({ booted: true, user: isSignedIn ? demoUser : null, path: useHashRoute().path })
  return null
}

it('leads on from every form that a sign-in has ended, and from no other', async () => {
  const root = createRoot(document.createElement('div'))
  const run = (step: () => void) =>
    act(async () => {
      step()
      for (let turn = 0; turn < 10; turn += 1) await new Promise(resolve => setTimeout(resolve))
    })
  const show = (isSignedIn: boolean) => run(() => root.render(<Root isSignedIn={isSignedIn} />))
  history.replaceState(null, '', '#/wallet')
  await show(false)
  expect(location.hash).toBe('#/login?next=%2Fwallet')
  await run(() => navigateTo('/account-erasure-receipt'))
  await run(() => navigateTo('/login'))
  await show(true)
  expect(location.hash).toBe('#/chat')

  await run(() => history.go(-2))
  expect(location.hash).toBe('#/wallet')
  await run(() => navigateTo('/login'))
  expect(location.hash).toBe('#/login')
  act(() => root.unmount())
})
