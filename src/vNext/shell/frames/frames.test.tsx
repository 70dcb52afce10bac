// @vitest-environment jsdom
import { act, type ComponentProps, type ReactNode, useEffect } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import { ApiContext, SessionContext } from '../../core/contexts'
import { demoAuthResult } from '../../core/demo/session'
import { createMemorySessionStore } from '../../core/session/memory'
import { classifyBootError } from './bootErrors'
import { consoleNavGroups } from './consoleEntries'
import { Frame } from './Frame'
import { frameFor } from './frameFor'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

const opened = vi.fn()
function Page() {
  useEffect(() => {
    opened()
  }, [])
  return <input />
}

describe('Frame', () => {
  const logout = vi.fn<() => Promise<void>>()
  const api = {
    roleplay: { status: () => new Promise(() => {}) },
    auth: { logout },
  } as unknown as QichuanApi
  const store = createMemorySessionStore(demoAuthResult)
  const host = document.createElement('div')
  let root: Root

  const renderIn = (frame: Omit<ComponentProps<typeof Frame>, 'children'>, page?: ReactNode) =>
    act(async () =>
      root.render(
        <ApiContext value={api}>
          <SessionContext value={{ user: store.getUser(), store }}>
            <Frame {...frame}>{page}</Frame>
          </SessionContext>
        </ApiContext>,
      ),
    )
  const button = (text: string) =>
    [...document.querySelectorAll('button')].find(element => element.textContent === text)

  beforeEach(() => {
    document.body.append(host)
    root = createRoot(host)
  })
  afterEach(() => act(() => root.unmount()))

  it('keeps the page alive while the layout around it changes', async () => {
    await renderIn({ layout: 'phone' }, <Page />)
    const field = host.querySelector('input')
    if (field) field.value = 'half a sentence'
    await renderIn({ layout: 'console', active: '/wallet/recharge' }, <Page />)
    expect(host.querySelector('[aria-current=page]')?.textContent).toBe('钱包')
    await renderIn({ layout: 'card' }, <Page />)
    expect(host.querySelector('input')?.value).toBe('half a sentence')
    expect(opened).toHaveBeenCalledTimes(1)
  })

  it('signs out once, however often one confirms', async () => {
    logout.mockReturnValue(new Promise(() => {}))
    await renderIn({ layout: 'console' })
    await act(async () => button('退出')?.click())
    const confirm = button('退出登录')
    await act(async () => {
      confirm?.click()
      confirm?.click()
    })
    expect(logout).toHaveBeenCalledTimes(1)
    expect(document.querySelector('[role=dialog], [role=alertdialog]')).not.toBeNull()
  })
})

it.each([
  ['/chat', { isWide: true, isNative: false }, { layout: 'console', active: '/chat', mode: 'fill' }],
  ['/tavern', { isWide: true, isNative: false }, { layout: 'console', active: '/roles', mode: 'fill' }],
  ['/chat', { isWide: false, isNative: false }, { layout: 'phone' }],
  ['/chat', { isWide: true, isNative: true }, { layout: 'phone' }],
  ['/overview', { isWide: false, isNative: false }, { layout: 'console', always: true }],
  ['/overview', { isWide: false, isNative: true }, { layout: 'phone' }],
  ['/login', { isWide: true, isNative: false }, { layout: 'card' }],
  ['/admin/users', { isWide: true, isNative: false }, null],
])('puts %s into its frame (%j)', (path, device, frame) => {
  const chosen = frameFor(path, device)
  if (frame) expect(chosen).toMatchObject(frame)
  else expect(chosen).toBeNull()
})

it('lists in the console only what the user may open', () => {
  const labels = (options: Parameters<typeof consoleNavGroups>[0]) =>
    consoleNavGroups(options).flatMap(group => group.entries.map(entry => entry.label))
  const forGuest = labels({ isStaff: false, hasRoleplay: false })
  const forStaff = labels({ isStaff: true, hasRoleplay: true })
  expect(forStaff.filter(label => !forGuest.includes(label))).toEqual(['角色', '玄学', '管理后台'])
})

it.each([
  ['Failed to fetch', 'network'],
  ['NETWORKERROR when attempting', 'network'],
  ['Failed to fetch dynamically imported module: /a.js', 'stale-bundle'],
  ['KeyStore exception', 'storage'],
  ['', 'unknown'],
])('takes a start that failed with %j for %s', (message, kind) => {
  expect(classifyBootError(message)).toBe(kind)
})
