// @vitest-environment jsdom
import { useState } from 'react'
import { expect, it, vi } from 'vitest'
import type { UpstreamModels } from '../../../core/api/types'
import { createApiError, createNetworkError } from '../../../core/errors'
import type { AsyncResourceState } from '../../../shell/kit/data/useAsyncResource'
import { openTestPart } from '../../../testing/openTestPart'
import { adminModel } from '../../../testing/records/models'
import { aliasFault } from './aliasRules'
import { ModelAliasSection } from './ModelAliasSection'
import { UpstreamModelPullDialog } from './UpstreamModelPullDialog'

const alias = (name: string) => ({ alias: name, modelId: 'm', createdAt: '2026-07-02T00:00:00Z' })

it.each([
  ['a'.repeat(64), null],
  ['a'.repeat(65), '别名需为'],
  ['', '别名需为'],
  ['a b', '别名需为'],
  ['a\u3000b', '别名需为'],
  ['a"b', '别名需为'],
  ['a\\b', '别名需为'],
  ['known', '这个别名已经加过了'],
  ['Known', null],
])('alias %j: %s', (text, fault) => {
  expect(aliasFault(text, [alias('known')])?.slice(0, fault?.length) ?? null).toBe(fault)
})

function Aliases() {
  const [text, setText] = useState('')
  return <ModelAliasSection modelId="m" text={text} onType={setText} />
}

it('sends an alias again under the same key, and takes one that is gone for deleted', async () => {
  let stored = [alias('old')]
  const createModelAlias = vi.fn().mockImplementationOnce(async (_, name: string) => {
    stored = [...stored, alias(name)]
    throw createNetworkError()
  })
  const deleteModelAlias = vi.fn(async () => {
    stored = []
    throw createApiError({ code: 'NOT_FOUND', message: 'gone', status: 404 })
  })
  const page = await openTestPart(<Aliases />, {
    admin: { modelAliases: async () => stored, createModelAlias, deleteModelAlias },
  })
  await page.type('input', ' new ')
  await page.click('添加')
  await page.until('没有等到回复，可能已经生效')
  await page.click('添加')
  await page.until('别名已添加')
  expect(createModelAlias.mock.calls[0]).toEqual(['m', 'new', expect.any(String)])
  expect(createModelAlias.mock.calls[1]).toEqual(createModelAlias.mock.calls[0])

  await page.click('删除别名 old')
  await page.click('删除')
  await page.until('还没有别名')
  expect(page.toasts()).not.toContain('gone')
})

const GATEWAY: UpstreamModels = {
  names: ['gpt-x', 'claude-x', 'constructor'],
  channels: { 'gpt-x': ['甲', '乙'], 'claude-x': ['乙'] },
}
const SHELF = [
  adminModel({ id: 'claude-x', displayName: 'Claude', upstreamModel: '' }),
  adminModel({ id: 'swift', displayName: 'Swift', upstreamModel: 'claude-x' }),
]

it('shows what the gateway serves, by channel and text, and what is sold of it', async () => {
  const ready = (data: UpstreamModels): AsyncResourceState<UpstreamModels> => ({
    ...{ status: 'ready', data },
    reload: () => {},
  })
  const onOnboard = vi.fn()
  const dialog = (data: UpstreamModels) => (
    <UpstreamModelPullDialog upstream={ready(data)} shelf={SHELF} onClose={() => {}} onOnboard={onOnboard} />
  )
  const page = await openTestPart(dialog(GATEWAY))
  const text = () => page.find('[role=dialog]').textContent
  const names = () => [...page.element.querySelectorAll('code')].map(({ textContent }) => textContent)
  expect(text()).toContain('岱衡当前共 3 个可调用模型，其中 1 个已被货架挂用')
  expect(text()).toContain('已上架：Claude、Swift')
  expect(page.find('按岱衡渠道筛选').textContent).toBe('全部渠道甲（1 个模型）乙（2 个模型）')

  await page.type('按岱衡渠道筛选', '甲')
  expect(names()).toEqual(['gpt-x'])
  await page.type('筛选模型名或渠道名…', ' 乙 ')
  expect(names()).toEqual(['gpt-x'])

  // The channel goes and comes back.
  await page.show(dialog({ ...GATEWAY, channels: { 'claude-x': ['乙'] } }))
  expect(names()).toEqual(['claude-x'])
  await page.show(dialog(GATEWAY))
  expect(names()).toEqual(['gpt-x'])
  await page.click('上架')
  expect(onOnboard).toHaveBeenCalledExactlyOnceWith('gpt-x')

  await page.type('筛选模型名或渠道名…', 'nothing')
  expect(text()).toContain('渠道「甲」里没有匹配「nothing」的模型')
})
