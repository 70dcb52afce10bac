/*
 * Checks the rules that turn a model's supply, status and last status change into labelled chips,
 * and the note on a conditional fallback. The rules are called directly and the text keys they
 * return are compared, while the note is rendered to static markup and searched for its text. No
 * case leaves state behind for another.
 */
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, it } from 'vitest'
import type { ConditionalFallback, ModelStatusChange, ModelSupply } from '../../../core/api/types'
import { ConditionalFallbackNote } from './ConditionalFallbackNote'
import { maintenanceSource, relativeTimeKey, shelfStatusChip } from './shelfStatus'
import { modelSupplyRisk } from './supplyRisk'

// Supplier facts win over routes once they are given: three suppliers with zero routes are no
// risk. A count of 0 also beats the single flag, as in the first row. Null reads as unknown,
// whereas a missing field says nothing.
it.each<[ModelSupply, string | undefined]>([
  [{ enabledSupplierCount: 0, singleSupplier: true }, '无可用供应商'],
  [{ enabledSupplierCount: 1 }, '单供应商'],
  [{ singleSupplier: true, enabledRouteCount: 0 }, '单供应商'],
  [{ enabledSupplierCount: null, enabledRouteCount: 0 }, '供应商数未知'],
  [{ enabledSupplierCount: 3, enabledRouteCount: 0 }, undefined],
  [{ enabledRouteCount: 0 }, '无启用路由'],
  [{ enabledRouteCount: 1, singleRoute: true }, '单路由'],
  [{ enabledRouteCount: null }, '路由数未知'],
  [{ enabledRouteCount: 2 }, undefined],
  [{}, undefined],
])('%j is %s', (supply, label) => expect(modelSupplyRisk(supply)?.label).toBe(label))

// Rounds down: 90 minutes is 1 hour and 49 hours are 2 days. A time 60 seconds ahead gives a
// negative difference, which still counts as under a minute.
it.each([
  [-60, '刚刚', undefined],
  [59, '刚刚', undefined],
  [90 * 60, '{n} 小时前', 1],
  [49 * 3600, '{n} 天前', 2],
])('%d seconds ago reads %s', (seconds, key, n) => {
  const now = Date.parse('2026-07-10T12:00:00Z')
  const time = relativeTimeKey(new Date(now - seconds * 1000).toISOString(), now)
  expect([time.key, time.vars?.n]).toEqual([key, n])
  expect(relativeTimeKey('soon', now)).toEqual({ key: '时间未知' })
})

it('tells the sentinel from people, and keeps what they wrote', () => {
  const change: ModelStatusChange = {
    ...{ action: 'model.auto_maintain', at: '2026-07-10T12:00:00Z', source: 'model-watch', note: null },
    ...{ from: 'available', to: 'maintenance' },
  }
  // No `now` is passed, so `ago` follows the clock; the checks use toMatchObject and leave it out.
  const source = (vary: Partial<ModelStatusChange>) =>
    maintenanceSource({ status: 'maintenance', lastStatusChange: { ...change, ...vary } })
  expect(source({})).toMatchObject({ kind: 'sentinel', titleIsNote: false })
  expect(source({ source: 'admin', note: '换线' })).toMatchObject({
    ...{ kind: 'manual', title: '换线', titleIsNote: true },
  })
  expect(maintenanceSource({ status: 'available', lastStatusChange: change })).toBeNull()
  expect(maintenanceSource({ status: 'maintenance', lastStatusChange: null })).toBeNull()
})

it('says nothing of a model that is on the shelf', () => {
  // The cast only quiets the type checker, since the list mixes null with statuses.
  expect([null, 'offline', 'available'].map(status => shelfStatusChip(status as null)?.label)).toEqual([
    '已下架',
    '已下线',
    undefined,
  ])
})

it('names the limits of a second supplier', () => {
  const fallback: ConditionalFallback = {
    ...{ protocols: ['responses'], supplier: '备线甲', maxWireBytes: 32_768, maxOutputTokens: 1024 },
    streamRestriction: 'responses_stream_only',
  }
  const note = (vary: Partial<ConditionalFallback>) =>
    renderToStaticMarkup(<ConditionalFallbackNote fallback={{ ...fallback, ...vary }} />)
  expect(note({})).toContain('仅 Responses 短文本备用，App 聊天仍为单上游 · 仅流式请求')
  expect(note({})).toContain('备线甲 · 请求体最多 32768 字节 · 最大输出 1024 token')
  // The closing "<" proves that nothing follows the protocols when there is no stream restriction.
  expect(note({ protocols: ['chat', 'responses'], streamRestriction: null })).toContain(
    '受限短文本备用：chat / responses<',
  )
})
