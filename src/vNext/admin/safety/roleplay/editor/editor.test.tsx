// @vitest-environment jsdom
import { useState } from 'react'
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../../core/api/QichuanApi'
import type { AdminRoleCard } from '../../../../core/api/types'
import { createApiError, createNetworkError } from '../../../../core/errors'
import { openTestPart } from '../../../../testing/openTestPart'
import { adminRoleCard, loreEntry } from '../../../../testing/records/roleCards'
import { cardForm, cardInput } from './cardForm'
import { RoleplayCardEditor } from './RoleplayCardEditor'
import { RoleplayLoreDialog } from './RoleplayLoreDialog'

type Admin = QichuanApi['admin']

interface DeskProps {
  readonly card: AdminRoleCard | null
  readonly onClose: () => void
  readonly onSaved: () => void
}

/** What holds the editor: a card that has been made gets another one. */
function Desk({ card: first, ...props }: DeskProps) {
  const [card, setCard] = useState(first)
  return (
    <RoleplayCardEditor
      key={card?.id}
      card={card}
      isNew={first === null}
      type="character"
      onCard={setCard}
      {...props}
    />
  )
}

/** The backend holds the card as it was opened, or as `now` tells. */
const open = async (admin: Partial<Admin>, card: AdminRoleCard | null = null, now = card) => {
  const onClose = vi.fn()
  const onSaved = vi.fn()
  const page = await openTestPart(<Desk card={card} onClose={onClose} onSaved={onSaved} />, {
    admin: { roleplayCards: async () => ({ items: now ? [now] : [], nextCursor: null }), ...admin },
  })
  return { page, onClose, onSaved }
}

it('a card whose answer was lost is not made twice; a refused one is tried anew', async () => {
  const create = vi.fn<Admin['createRoleplayCard']>()
  const update = vi.fn<Admin['updateRoleplayCard']>(async (_, patch) =>
    adminRoleCard({ name: patch.name ?? '' }),
  )
  const { page, onSaved } = await open({ createRoleplayCard: create, updateRoleplayCard: update })
  const keys = () => create.mock.calls.map(([, key]) => key)
  await page.type('名字', '沈渡')
  create.mockRejectedValueOnce(createNetworkError())
  await page.click('创建')
  create.mockRejectedValueOnce(
    createApiError({ code: 'PROMPT_BLOCKED', message: '「人设正文」含硬拦词', status: 400 }),
  )
  await page.click('创建')
  expect(keys()[1]).toBe(keys()[0])
  expect(page.find('[role=alert]').textContent).toBe('「人设正文」含硬拦词')

  create.mockRejectedValueOnce(createNetworkError())
  await page.click('创建')
  expect(keys()[2]).not.toBe(keys()[1])
  await page.type('名字', '沈船家')
  const made = adminRoleCard({ id: 'new', name: '沈船家', avatarMime: null })
  create.mockResolvedValueOnce(made)
  await page.click('创建')
  expect(keys()[3]).not.toBe(keys()[2])

  // What was made is there to be completed.
  expect(page.find('[role=dialog]').getAttribute('aria-label')).toBe('编辑「沈船家」')
  expect(page.has('传头像')).toBe(true)
  expect(onSaved).not.toHaveBeenCalled()
  page.replace({
    admin: { roleplayCards: async () => ({ items: [made], nextCursor: null }), updateRoleplayCard: update },
  })
  await page.type('开场白', '末班了。')
  await page.click('保存')
  expect(update.mock.lastCall?.[0]).toBe('new')
  expect(create).toHaveBeenCalledTimes(4)
  expect(onSaved).toHaveBeenCalledOnce()
})

it('a card that was made although its answer was lost is changed by what is written since', async () => {
  const made = adminRoleCard({
    ...cardInput('character', { ...cardForm(null), name: '沈渡' }),
    id: 'made',
    status: 'hidden',
  })
  const create = vi.fn<Admin['createRoleplayCard']>().mockRejectedValue(createNetworkError())
  const update = vi.fn<Admin['updateRoleplayCard']>(async () => made)
  const { page } = await open({ createRoleplayCard: create, updateRoleplayCard: update }, null, made)
  await page.type('名字', '沈渡')
  await page.click('创建')
  await page.type('名字', '沈船家')
  await page.click('创建')
  expect(create).toHaveBeenCalledOnce()
  expect(update.mock.calls).toEqual([['made', { name: '沈船家' }]])
})

it('a card is changed only where it was edited: its author may have gone on writing', async () => {
  const update = vi.fn<Admin['updateRoleplayCard']>(async () => adminRoleCard())
  const { page } = await open({ updateRoleplayCard: update }, adminRoleCard({ id: 'a', name: '沈渡' }))
  await page.type('名字', '沈船家')
  await page.click('保存')
  expect(update.mock.calls).toEqual([['a', { name: '沈船家' }]])
})

it('closes over unsaved words only when told to', async () => {
  const { page, onClose } = await open({}, adminRoleCard({ name: '沈渡' }))
  await page.type('开场白', '末班了。')
  await page.click('关闭')
  expect(onClose).not.toHaveBeenCalled()
  await page.click('放弃')
  expect(onClose).toHaveBeenCalledOnce()
})

it('the greeting needs words, and speaks with the chosen voice', async () => {
  const greet = vi.fn<Admin['generateRoleplayGreetingAudio']>(async () =>
    adminRoleCard({ greetingAudioMime: 'audio/wav' }),
  )
  const { page } = await open(
    { generateRoleplayGreetingAudio: greet },
    adminRoleCard({ firstMes: ' ', voiceId: null }),
  )
  expect(page.find('生成开场白语音')).toMatchObject({ disabled: true })
  await page.type('开场白', '末班了。')
  await page.click('生成开场白语音')
  await page.type('音色', 'anna')
  await page.click('重生成开场白语音')
  expect(greet.mock.calls.map(([, voice]) => voice)).toEqual([undefined, 'anna'])
})

it('a card is sent whole, with nothing for what was left empty', () => {
  expect(cardInput('character', { ...cardForm(null), name: ' 沈渡 ', sortOrder: '12abc' })).toEqual({
    type: 'character',
    name: '沈渡',
    intro: null,
    description: '',
    scenario: null,
    firstMes: '',
    mesExample: null,
    voiceId: null,
    tags: [],
    sortOrder: 0,
  })
  const script = adminRoleCard({ description: ' 旧港 ', mesExample: '例', scriptText: ' 第一夜 ' })
  const form = { ...cardForm(script), tags: '悬疑, 解谜，小镇、 雾', sortOrder: '-3' }
  expect(cardInput('script', form)).toMatchObject({
    description: '旧港',
    mesExample: '例',
    scriptText: '第一夜',
    tags: ['悬疑', '解谜', '小镇', '雾'],
    sortOrder: -3,
  })
})

it('an entry of the world book needs the words that call it, and shows its refusal in place', async () => {
  const create = vi.fn<Admin['createRoleplayLore']>()
  const update = vi.fn<Admin['updateRoleplayLore']>(async () => loreEntry())
  const entries = [loreEntry({ name: '灯塔', enabled: false })]
  const page = await openTestPart(
    <RoleplayLoreDialog card={adminRoleCard({ id: 'c' })} onClose={() => {}} />,
    {
      admin: {
        roleplayLore: async () => entries,
        createRoleplayLore: create,
        updateRoleplayLore: update,
      },
    },
  )
  await page.until('已停用')
  await page.click('添加条目')
  await page.type('条目名', '老秦')
  await page.type('条目内容', '邮差')
  expect(page.find('保存（先过机审）')).toMatchObject({ disabled: true })
  await page.type('触发词（空格分隔，至多 10 个）', '老秦、信')
  create.mockRejectedValueOnce(createApiError({ code: 'PROMPT_BLOCKED', message: '含硬拦词', status: 400 }))
  await page.click('保存（先过机审）')
  expect(page.find('[role=alert]').textContent).toBe('含硬拦词')
  expect(page.toasts()).toEqual([])
  await page.type('进场方式', 'constant')
  create.mockResolvedValueOnce(loreEntry())
  await page.click('保存（先过机审）')
  const entry = { name: '老秦', content: '邮差', mode: 'constant', keywords: ['老秦', '信'], enabled: true }
  expect(create.mock.lastCall).toEqual(['c', entry])
  expect(page.toasts()).toEqual(['已保存'])

  // Made, but the answer was lost: pressed again, there are still not two of it.
  await page.click('添加条目')
  await page.type('条目名', '码头')
  await page.type('条目内容', '停着渡轮')
  await page.type('进场方式', 'constant')
  create.mockImplementationOnce(async (_, input) => {
    entries.push(loreEntry({ ...input, id: 'dock' }))
    throw createNetworkError()
  })
  await page.click('保存（先过机审）')
  await page.click('保存（先过机审）')
  expect(create).toHaveBeenCalledTimes(3)
  expect(update.mock.lastCall?.[1]).toBe('dock')
})
