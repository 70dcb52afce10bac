// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type ShowToast, ToastProvider, useToast } from './toast'

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)

let showToast: ShowToast

function Page() {
  showToast = useToast()
  return null
}

const provider = (key: string) => (
  <ToastProvider key={key}>
    <Page />
  </ToastProvider>
)
const root = createRoot(document.body)
const shown = () => [...document.querySelectorAll('.qc-toast')].map(toast => toast.textContent)
const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms))

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

it('shows the newest three, each for its own time, through a change of user', () => {
  act(() => root.render(provider('one user')))
  act(() => {
    showToast('a')
    showToast('b', 9000)
  })
  wait(1000)
  act(() => {
    showToast('c')
    showToast('d')
  })
  expect(shown()).toEqual(['b', 'c', 'd'])
  act(() => root.render(provider('another')))
  wait(2399)
  expect(shown()).toEqual(['b', 'c', 'd'])
  wait(1)
  expect(shown()).toEqual(['b'])
  wait(5600)
  expect(shown()).toEqual([])
})
