// @vitest-environment jsdom
import { File as PickedFile } from 'node:buffer'
import { expect, it } from 'vitest'
import type { QichuanApi } from '../../../../core/api/QichuanApi'
import type { AdminRoleCardInput } from '../../../../core/api/types'
import { createApiError, createNetworkError } from '../../../../core/errors'
import { adminRoleCard } from '../../../../testing/records/roleCards'
import { importScripts } from './importScripts'

type Admin = QichuanApi['admin']

const importAll = (admin: Admin, files: readonly object[]) =>
  importScripts({ admin, files: files as File[], userId: 'u', isWanted: () => true })

it('imports every file that it can, whatever its encoding, and says why not the others', async () => {
  const made: { input: AdminRoleCardInput; key: string }[] = []
  const admin = {
    createRoleplayCard: async (input: AdminRoleCardInput, key: string) => {
      if (input.name === '坏')
        throw createApiError({ code: 'PROMPT_BLOCKED', message: '含硬拦词', status: 400 })
      made.push({ input, key })
      return adminRoleCard()
    },
  } as Admin
  const gb18030 = new Uint8Array([0xce, 0xed, 0xb8, 0xdb, 0xc0, 0xb4, 0xd0, 0xc5])
  const files = [
    new PickedFile([gb18030], '第一卷.TXT'),
    new PickedFile(['x'], '坏.txt'),
    new PickedFile(['字'.repeat(60_000)], `${'长'.repeat(30)}.txt`),
  ]
  const result = await importAll(admin, files)
  expect(result).toEqual({
    importedCount: 2,
    refusals: ['坏.txt：含硬拦词'],
    unanswered: [],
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

it('a file whose answer was lost becomes one script, also when it is picked again', async () => {
  const made = new Map<string, string>()
  const answers = [createNetworkError(), createApiError({ code: 'SERVER_ERROR', message: '', status: 502 })]
  const admin = {
    createRoleplayCard: async ({ name }: AdminRoleCardInput, key: string) => {
      made.set(key, name)
      const lost = name === '渡口' && answers.pop()
      if (lost) throw lost
      return adminRoleCard()
    },
  } as Admin
  const pick = () => [
    new PickedFile(['一'], '渡口.txt', { lastModified: made.size }),
    new PickedFile(['二'], '灯塔.txt'),
  ]
  const unreadable = { name: '坏.txt', arrayBuffer: () => Promise.reject(new Error('读不出来')) }
  expect(await importAll(admin, [...pick(), unreadable])).toMatchObject({
    importedCount: 1,
    unanswered: ['渡口.txt'],
    refusals: ['坏.txt：读不出来'],
  })
  const again = async () => (await importAll(admin, pick().slice(0, 1))).importedCount
  expect([await again(), await again()]).toEqual([0, 1])
  expect([...made.values()]).toEqual(['渡口', '灯塔'])
  // Once it has its answer, the same words are wanted a second time.
  await again()
  expect([...made.values()]).toEqual(['渡口', '灯塔', '渡口'])
})
