// @vitest-environment jsdom
import { afterEach, describe, expect, it, vi } from 'vitest'
import { setChatModuleOrigin, takeReturnToDrawer } from '../../../core/flags/handoffs'
import { backHandlerStack, pushBackHandler, runBackHandler } from './backStack'
import { runBackAction } from './backTarget'
import { restoreEntry } from './historyEntry'
import {
  inviteCodeFromHash,
  isProtectedPath,
  parseHashRoute,
  routeHref,
  sanitizeNextPath,
  signInHref,
} from './route'
import { pageTitleFor } from './routeInfo'
import { installIosBackSwipe, isBackSwipe } from './swipe'

afterEach(() => {
  backHandlerStack.length = 0
  history.replaceState(null, '', '#')
})

const goBack = (hash: string) => {
  history.replaceState(null, '', hash)
  // The first page of a visit.
  restoreEntry({ id: hash, step: 0, hash })
  const { path, query } = parseHashRoute(hash)
  const isHandled = runBackAction(path, query)
  return isHandled ? location.hash : null
}

describe('back', () => {
  it.each([
    ['#/wallet/recharge?from=me', '#/wallet?from=me'],
    ['#/wallet?from=me', '#/me'],
    ['#/wallet?from=constructor', '#/chat'],
    ['#/register?next=/keys', '#/login?next=%2Fkeys'],
    ['#/register?next=https://example.com', '#/login'],
    ['#/usage?from=keys', '#/keys'],
    ['#/usage?from=ledger', '#/wallet/transactions'],
    ['#/keys?from=wallet', '#/wallet'],
    ['#/keys', '#/me'],
    ['#/leaderboard', '#/me'],
    ['#/leaderboard?from=chat', '#/chat'],
    ['#/tavern', '#/roles'],
    ['#/me/erasure', '#/chat'],
    ['#/admin', '#/me'],
    ['#/admin/users', '#/admin'],
    ['#/nowhere', '#/chat'],
    ['#/images?scenario=slow', '#/chat?scenario=slow'],
    ['#/chat', null],
    ['#/login', null],
    ['#/', null],
  ])('from %s leads to %s', (from, target) => expect(goBack(from)).toBe(target))

  it('opens the chat drawer again after a module that was opened from it', () => {
    setChatModuleOrigin('drawer')
    goBack('#/images')
    expect(takeReturnToDrawer()).toBe(true)
  })

  it('asks the open surfaces first, from the newest down', () => {
    const calls: string[] = []
    const answer = (name: string, isHandled: boolean) => () => {
      calls.push(name)
      return isHandled
    }
    pushBackHandler(answer('oldest', true))
    pushBackHandler(answer('middle', true))
    const close = pushBackHandler(answer('newest', false))
    expect(goBack('#/keys')).toBe('#/keys')
    expect(calls).toEqual(['newest', 'middle'])
    expect(runBackHandler()).toBe(false)
    close()
    close()
    expect(backHandlerStack).toHaveLength(2)
  })
})

describe('addresses', () => {
  it('reads path and query', () => {
    expect(parseHashRoute('').path).toBe('/')
    const { path, query } = parseHashRoute('#/usage?from=keys&tab=a?b=c')
    expect([path, query.get('from'), query.get('tab'), query.get('b')]).toEqual(['/usage', 'keys', 'a', null])
  })

  it('keeps the scenario of a demo and leaves out what is empty', () => {
    location.hash = '#/me?scenario=normal'
    expect(routeHref('/wallet', { from: null })).toBe('#/wallet')
    location.hash = '#/me?scenario=slow&from=chat'
    expect(routeHref('/wallet', { from: 'me' })).toBe('#/wallet?scenario=slow&from=me')
    expect(routeHref('/roles', { scenario: null })).toBe('#/roles')
    expect(signInHref('/login', '/keys', 'expired')).toBe('#/login?scenario=slow&next=%2Fkeys&reason=expired')
  })

  it.each([
    ['/wallet/orders', true],
    ['/me/memory', true],
    ['/', false],
    ['//example.com', false],
    ['/login', false],
    ['/keys?from=me', false],
    ['/a b', false],
    ['/keys\n', false],
    ['https://example.com', false],
  ])('accepts %j as the way on after sign-in: %s', (next, isAccepted) => {
    expect(sanitizeNextPath(next)).toBe(isAccepted ? next : null)
  })

  it.each([
    ['#/register?invite=%20QC-1%20', 'QC-1'],
    ['#/register?invite=a%20b', null],
    [`#/register?invite=${'x'.repeat(65)}`, null],
    ['#/register', null],
  ])('reads the invitation of %s as %j', (hash, code) => expect(inviteCodeFromHash(hash)).toBe(code))

  it.each([
    ['/wallet', true],
    ['/wallet/anything', true],
    ['/wallets', false],
    ['/leaderboard', false],
    ['/account-erasure-receipt', false],
    ['/admin/unknown', true],
  ])('%s needs a user: %s', (path, isProtected) => expect(isProtectedPath(path)).toBe(isProtected))

  it('names the pages', () => {
    expect(['/keys', '/admin/unknown', '/account-erasure-receipt', '/nowhere'].map(pageTitleFor)).toEqual([
      'API Key',
      '管理后台',
      null,
      null,
    ])
  })
})

describe('edge swipe', () => {
  const start = { x: 10, y: 100, t: 0 }
  it.each([
    ['long enough', start, { x: 95, y: 130, t: 500 }, true],
    ['too short', start, { x: 85, y: 100, t: 500 }, false],
    ['too slow', start, { x: 200, y: 100, t: 701 }, false],
    ['too steep', start, { x: 200, y: 39, t: 300 }, false],
    ['away from the edge', { ...start, x: 25 }, { x: 200, y: 100, t: 300 }, false],
  ])('%s', (_name, from, to, isBack) => expect(isBackSwipe(from, to)).toBe(isBack))

  it('goes back, but not after a second finger came down', () => {
    const handler = vi.fn(() => true)
    pushBackHandler(handler)
    const uninstall = installIosBackSwipe()
    const touch = (type: string, x: number, fingers = 1) => {
      const points = Array.from({ length: fingers }, () => ({ clientX: x, clientY: 5 }))
      document.dispatchEvent(Object.assign(new Event(type), { touches: points, changedTouches: points }))
    }
    touch('touchstart', 5)
    touch('touchend', 200)
    touch('touchstart', 5)
    touch('touchstart', 5, 2)
    touch('touchend', 200)
    uninstall()
    touch('touchstart', 5)
    touch('touchend', 200)
    expect(handler).toHaveBeenCalledTimes(1)
  })
})
