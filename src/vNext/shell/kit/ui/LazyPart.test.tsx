// @vitest-environment jsdom
import { act, Component, type ReactNode } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { LazyPart, lazyPart } from './LazyPart'

const Greeting = ({ name }: { name: string }) => <p>hello {name}</p>

class Boundary extends Component<{ children: ReactNode }, { message: string | null }> {
  override state = { message: null }
  static getDerivedStateFromError = (error: Error) => ({ message: error.message })
  override render = () => this.state.message ?? this.props.children
}

let root: Root
let host: HTMLElement

beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  host = document.createElement('div')
  root = createRoot(host)
})
afterEach(() => {
  act(() => root.unmount())
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

it('shows its fallback only until the part is there, and none for one that was fetched ahead', async () => {
  const source = lazyPart(async () => ({ Greeting }), 'Greeting')
  const part = (key: string) => <LazyPart key={key} source={source} name="river" fallback="loading" />
  act(() => root.render(part('first')))
  expect(host.textContent).toBe('loading')
  await act(async () => {})
  expect(host.textContent).toBe('hello river')
  act(() => root.render(part('second')))
  expect(host.textContent).toBe('hello river')
})

it('hands a failed load to the boundary around it, and asks anew the next time', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const load = vi.fn(async () => ({ Greeting }))
  load.mockRejectedValueOnce(new Error('offline'))
  const source = lazyPart(load, 'Greeting')
  const part = (key: string) => (
    <Boundary key={key}>
      <LazyPart source={source} name="river" />
    </Boundary>
  )
  await act(async () => root.render(part('first')))
  expect(host.textContent).toBe('offline')
  await act(async () => root.render(part('second')))
  expect(host.textContent).toBe('hello river')
})

it('lets a part fail unseen that nobody asked for, and fetches it again once somebody does', async () => {
  vi.stubGlobal('requestIdleCallback', (run: () => void) => run())
  vi.stubGlobal('cancelIdleCallback', () => {})
  const load = vi.fn(async () => ({ Greeting }))
  load.mockRejectedValueOnce(new TypeError('Failed to fetch dynamically imported module'))
  const source = lazyPart(load, 'Greeting')
  await act(async () => root.render(<LazyPart source={source} name="river" ahead />))
  expect([host.textContent, load.mock.calls.length]).toEqual(['', 1])
  await act(async () => root.render(<LazyPart source={source} name="river" />))
  expect(host.textContent).toBe('hello river')
})
