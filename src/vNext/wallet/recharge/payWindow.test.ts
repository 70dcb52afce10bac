// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { openBlankPayWindow, openPayUrl } from './payWindow'

const PAY_URL = 'https://pay.example/order?no=1'

function payWindow(replace: (url: string) => void = () => {}) {
  const opened = { closed: false, opener: window, location: { replace: vi.fn(replace) }, focus: vi.fn() }
  return Object.assign(opened, { close: vi.fn() }) as unknown as Window
}

const open = vi.fn<(address: string, target: string) => Window | null>()
beforeEach(() => {
  open.mockReset().mockImplementation(() => payWindow())
  vi.stubGlobal('open', open)
})
afterEach(() => {
  vi.unstubAllGlobals()
})

it('opens the blank window at once, without a way back to the app', () => {
  const blank = openBlankPayWindow()
  expect(open).toHaveBeenCalledExactlyOnceWith('', '_blank')
  expect(blank?.opener).toBeNull()
  open.mockReturnValue(null)
  expect(openBlankPayWindow()).toBeNull()
})

describe('a payment page', () => {
  it('goes into the window opened for it', () => {
    const blank = payWindow()
    expect(openPayUrl(PAY_URL, blank)).toBe(true)
    expect(blank.location.replace).toHaveBeenCalledExactlyOnceWith(PAY_URL)
    expect(blank.focus).toHaveBeenCalled()
    expect(open).not.toHaveBeenCalled()
  })

  it.each([
    ['was closed', Object.assign(payWindow(), { closed: true }), 0],
    [
      'cannot be used',
      payWindow(() => {
        throw new Error('denied')
      }),
      1,
    ],
    ['was never opened', null, 0],
  ])('gets a new window when that one %s', (_case, blank, closes) => {
    const fresh = payWindow()
    open.mockReturnValue(fresh)
    expect(openPayUrl(PAY_URL, blank)).toBe(true)
    expect(open).toHaveBeenCalledExactlyOnceWith(PAY_URL, '_blank')
    expect(fresh.opener).toBeNull()
    if (blank) expect(blank.close).toHaveBeenCalledTimes(closes)
  })

  it('is reported as blocked when the browser gives no window', () => {
    open.mockReturnValue(null)
    expect(openPayUrl(PAY_URL)).toBe(false)
  })

  it.each(['javascript:alert(1)', 'data:text/html,x', '/pay', ''])('is never opened at %j', url => {
    const blank = payWindow()
    const browserOpen = vi.fn(async () => {})
    expect(openPayUrl(url, blank)).toBe(false)
    expect(openPayUrl(url, null, undefined, { open, browserOpen })).toBe(false)
    expect(blank.location.replace).not.toHaveBeenCalled()
    expect(blank.close).toHaveBeenCalled()
    expect(open).not.toHaveBeenCalled()
    expect(browserOpen).not.toHaveBeenCalled()
  })

  it('lies over the app in the phone shell, once for a double press, until the shell refuses it', async () => {
    const blank = payWindow()
    const browserOpen = vi.fn(() => Promise.reject(new Error('no browser')))
    const onRefused = vi.fn()
    const press = () => openPayUrl(PAY_URL, blank, onRefused, { open, browserOpen })
    expect([press(), press()]).toEqual([true, true])
    await vi.waitFor(() => expect(onRefused).toHaveBeenCalledTimes(1))
    expect(browserOpen).toHaveBeenCalledExactlyOnceWith({ url: PAY_URL })
    press()
    expect(browserOpen).toHaveBeenCalledTimes(2)
    expect(blank.location.replace).not.toHaveBeenCalled()
    expect(open).not.toHaveBeenCalled()
  })
})
