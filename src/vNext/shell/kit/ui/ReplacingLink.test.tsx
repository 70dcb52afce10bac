// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, it, vi } from 'vitest'
import { ReplacingLink } from './ReplacingLink'

it('takes the place of the present page, and leaves every other click to the browser', () => {
  // React's act expects this flag and warns without it.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  // The scenario is in the address beforehand to show that it is carried over to the next page.
  location.hash = '#/admin?scenario=slow'
  const host = document.body.appendChild(document.createElement('div'))
  act(() => createRoot(host).render(<ReplacingLink to="/admin/users" params={{ from: 'me' }} />))
  // Counted after rendering; replacing must leave this number as it is, where a pushed entry would
  // raise it.
  const entries = history.length
  // dispatchEvent returns false once a handler has called preventDefault, which works only on a
  // cancelable event.
  const click = (how: MouseEventInit) =>
    host
      .querySelector('a')
      ?.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, ...how }))

  // True: the browser follows the link itself.
  for (const how of [{ ctrlKey: true }, { metaKey: true }, { shiftKey: true }, { altKey: true }]) {
    expect(click(how)).toBe(true)
  }
  expect(click({})).toBe(false)
  expect([location.hash, history.length]).toEqual(['#/admin/users?scenario=slow&from=me', entries])
})
