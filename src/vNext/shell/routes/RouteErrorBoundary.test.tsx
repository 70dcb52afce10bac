// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { pageCacheKey } from '../../core/storage/keys'
import { openTestPart } from '../../testing/openTestPart'
import { RouteErrorBoundary } from './RouteErrorBoundary'

function Broken({ message }: { readonly message: string }): never {
  throw new Error(message)
}

it.each([
  ['goes with a page that breaks', 'x is undefined', null],
  ['stays when a part of the page could not be fetched', 'error loading dynamically imported module', '1'],
])('what the device kept %s', async (_, message, left) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  localStorage.setItem(pageCacheKey('u1', 'wallet'), '1')
  await openTestPart(
    <RouteErrorBoundary path="/wallet">
      <Broken message={message} />
    </RouteErrorBoundary>,
  )
  expect(localStorage.getItem(pageCacheKey('u1', 'wallet'))).toBe(left)
})
