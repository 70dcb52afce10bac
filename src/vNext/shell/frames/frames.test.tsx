// @vitest-environment jsdom
import { type ComponentProps, type ReactElement, useEffect } from 'react'
import { beforeAll, describe, expect, it, vi } from 'vitest'
import type { RoleplayStatus } from '../../core/api/types'
import { forgetUserMemory } from '../../core/userMemory'
import { openTestPart } from '../../testing/openTestPart'
import { classifyBootError } from './bootErrors'
import { consoleNavGroups } from './consoleEntries'
import { ConsoleNav, Frame } from './Frame'
import { frameFor } from './frameFor'

const opened = vi.fn()
function Page() {
  useEffect(() => {
    opened()
  }, [])
  return <input />
}

describe('Frame', () => {
  beforeAll(ConsoleNav.preload)
  const logout = vi.fn<() => Promise<void>>()
  const open = (frame: ReactElement) =>
    openTestPart(frame, { auth: { logout }, roleplay: { status: () => new Promise(() => {}) } })

  it('keeps the page alive while the layout around it changes', async () => {
    const renderIn = (frame: Omit<ComponentProps<typeof Frame>, 'children'>) => (
      <Frame {...frame}>
        <Page />
      </Frame>
    )
    const { show, type, find } = await open(renderIn({ layout: 'phone' }))
    await type('input', 'half a sentence')
    await show(renderIn({ layout: 'console', active: '/wallet/recharge' }))
    expect(find('[aria-current=page]').textContent).toBe('钱包')
    await show(renderIn({ layout: 'card' }))
    expect(find('input')).toHaveProperty('value', 'half a sentence')
    expect(opened).toHaveBeenCalledTimes(1)
  })

  it('keeps its entries in place while it asks again whether role-play is open', async () => {
    const navigation = <Frame layout="console">{null}</Frame>
    const { has, show, replace, until } = await open(navigation)
    expect(has('角色')).toBe(false)
    replace({ roleplay: { status: async () => ({ enabled: true, tts: {} }) as RoleplayStatus } })
    forgetUserMemory()
    await show(null)
    await show(navigation)
    await until(() => has('角色'))

    replace({ roleplay: { status: () => new Promise(() => {}) } })
    forgetUserMemory()
    await show(null)
    await show(navigation)
    expect(has('角色')).toBe(true)
  })

  it('signs out once, however often one confirms', async () => {
    logout.mockReturnValue(new Promise(() => {}))
    const { click, find, perform } = await open(<Frame layout="console">{null}</Frame>)
    await click('退出')
    const confirm = find('退出登录')
    await perform(() => {
      confirm.click()
      confirm.click()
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
  ['/account-erasure-receipt', { isWide: true, isNative: false }, { layout: 'phone' }],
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
