import { expect, it } from 'vitest'
import type { QichuanApi } from '../../../../core/api/QichuanApi'
import type { AdminRoleCardInput } from '../../../../core/api/types'
import { createApiError } from '../../../../core/errors'
import { adminRoleCard } from '../../../../testing/records/roleCards'
import { importScripts } from './importScripts'

it('imports every file that it can, whatever its encoding, and says why not the others', async () => {
  const made: { input: AdminRoleCardInput; key: string }[] = []
  const admin = {
    createRoleplayCard: async (input: AdminRoleCardInput, key: string) => {
      if (input.name === '坏')
        throw createApiError({ code: 'PROMPT_BLOCKED', message: '含硬拦词', status: 400 })
      made.push({ input, key })
      return adminRoleCard()
    },
  } as QichuanApi['admin']
  const gb18030 = new Uint8Array([0xce, 0xed, 0xb8, 0xdb, 0xc0, 0xb4, 0xd0, 0xc5])
  const files = [
    new File([gb18030], '第一卷.TXT'),
    new File(['x'], '坏.txt'),
    new File(['字'.repeat(60_000)], `${'长'.repeat(30)}.txt`),
  ]
  const result = await importScripts({ admin }, files, () => true)
  expect(result).toEqual({
    importedCount: 2,
    refusals: ['坏.txt：含硬拦词'],
    cutFiles: [`${'长'.repeat(30)}.txt`],
  })
  expect(made[0]?.input).toEqual({
    type: 'script',
    name: '第一卷',
    description: '',
    scriptText: '雾港来信',
    firstMes: '*你翻开了《第一卷》*\n准备好了就说「开始」。',
  })
  expect(made[1]?.input.name).toHaveLength(24)
  expect(made[1]?.input.scriptText).toHaveLength(50_000)
  expect(made[0]?.key).not.toBe(made[1]?.key)
})
