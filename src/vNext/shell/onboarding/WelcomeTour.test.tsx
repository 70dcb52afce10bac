// @vitest-environment jsdom
import { act } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { isBusyKey, ONBOARDING_GUIDE_BUSY_KEY } from '../../core/flags/busy'
import { requestWelcomeTour } from '../kit/guides/marks'
import { runBackHandler } from '../kit/routing/backStack'
import { WelcomeTourHost } from './WelcomeTourHost'
// Here already when the host asks for it, however busy the machine.
import './WelcomeTour'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

let root: Root
let close: () => void
const onFinish = vi.fn()
const host = document.createElement('div')
const render = (ready: boolean) => act(async () => root.render(<WelcomeTourHost ready={ready} />))
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
const said = () => [...host.querySelectorAll('.qc-onboard-text')].map(text => text.textContent ?? '')
const tap = (selector: string) => act(async () => host.querySelector<HTMLElement>(selector)?.click())

beforeEach(async () => {
  vi.useFakeTimers()
  onFinish.mockClear()
  document.body.append(host)
  root = createRoot(host)
  close = requestWelcomeTour({ veteran: false, onFinish })
  await render(false)
  expect(host.childElementCount).toBe(0)
  await render(true)
  await act(() => import('./WelcomeTour'))
  expect(host.querySelector('.qc-onboard')).not.toBeNull()
})

afterEach(async () => {
  await act(async () => close())
  expect([host.childElementCount, isBusyKey(ONBOARDING_GUIDE_BUSY_KEY)]).toEqual([0, false])
  act(() => root.unmount())
  vi.useRealTimers()
})

it('types, hurries when tapped, and answers a choice once', async () => {
  await pass(18 * 3)
  expect(said()[0]?.length).toBeLessThan(10)
  await tap('.qc-onboard-talk')
  expect(said()[0]).toContain('随便换着用。')
  expect(said()).toHaveLength(1)
  await pass(420)
  await tap('.qc-onboard-talk')

  const choice = host.querySelector<HTMLElement>('.qc-onboard-choice')
  await act(async () => {
    choice?.click()
    choice?.click()
  })
  expect(host.querySelectorAll('.qc-onboard-reply')).toHaveLength(1)
  // The tap on the choice must not hurry the step that it starts.
  expect(said()[2]).toBe('')
})

it('ends on back as it does on "skip"', async () => {
  expect(isBusyKey(ONBOARDING_GUIDE_BUSY_KEY)).toBe(true)
  expect(runBackHandler()).toBe(true)
  await tap('.qc-onboard-head button')
  expect(onFinish.mock.calls).toEqual([[], []])
})
