// @vitest-environment jsdom
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, it, vi } from 'vitest'
import { createApiError } from '../../../core/errors'
import { openTestPart } from '../../../testing/openTestPart'
import { Avatar } from './Avatar'
import { estimateTaskProgress } from './GenerationProgress'
import { CacheStatus, ErrorState, StaleDataNotice } from './status'

const reload = () => {}
const text = (node: React.ReactNode) => renderToStaticMarkup(node).replace(/<[^>]+>/g, '')

it('estimates a task without ever promising its end', () => {
  expect([0, 100, 100_000].map(elapsed => estimateTaskProgress(elapsed, 60))).toEqual([0, 92, 97])
})

it('warns over old data only, with the cause', () => {
  const error = createApiError({ code: 'X', message: 'offline' })
  expect(text(<StaleDataNotice state={{ status: 'error', error, reload }} />)).toBe('')
  expect(text(<StaleDataNotice state={{ status: 'error', data: [], error, reload }} />)).toBe(
    '刷新失败，显示的是上次成功加载的数据（offline）重试',
  )
})

it('prefers a running refresh to the failure of the last one', () => {
  const page = {
    status: 'ready',
    data: 1,
    refreshError: new Error('old'),
    reload,
    refresh: reload,
    mutate: reload,
  } as const
  expect(text(<CacheStatus state={{ ...page, stale: true, refreshing: true }} />)).toBe('更新中…')
  expect(text(<CacheStatus state={{ ...page, stale: true, refreshing: false }} />)).toContain('刷新失败')
})

it('takes whole characters as avatar letters', () => {
  const avatar = { kind: 'preset', value: 'initial' } as const
  expect(['𠮷田', 'Lin', '', null].map(name => text(<Avatar avatar={avatar} fallback={name} />))).toEqual([
    '𠮷',
    'L',
    '栖',
    '栖',
  ])
  expect(text(<Avatar avatar={{ kind: 'emoji', value: '🐳' }} ai />)).toBe('🐳')
})

it('tries again by itself once the network is back', async () => {
  const retry = vi.fn()
  const page = await openTestPart(<ErrorState error={new Error('offline')} onRetry={retry} />)
  await page.perform(() => window.dispatchEvent(new Event('online')))
  expect(retry).toHaveBeenCalledOnce()
})
