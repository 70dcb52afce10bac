// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { CharacterInput, LoreInput, OwnerRoleCard, ScriptInput } from '../../core/api/types'
import { createApiError, createNetworkError } from '../../core/errors'
import { openTestPart } from '../../testing/openTestPart'
import { loreEntry, ownRoleCard } from '../../testing/records/roleCards'
import { CharacterEditorSheet } from './CharacterEditorSheet'
import { MyScriptsSection } from './MyScriptsSection'
import { ScriptUploadSheet } from './ScriptUploadSheet'
import { WorldBookSheet } from './WorldBookSheet'

// No canvas here.
vi.mock('../../shell/kit/device/compressImage', () => ({
  compressImageToDataUrl: async () => 'data:image/x,',
}))

const SAVE = '保存（先过机审）'
const refusal = createApiError({ code: 'PROMPT_BLOCKED', message: '第 3 字起「违规」' })

async function openEditor(card: OwnerRoleCard | null = null) {
  const createCharacter = vi.fn(async (_: CharacterInput) => ownRoleCard())
  const onSaved = vi.fn()
  const onClose = vi.fn()
  const editor = (open = true) => (
    <CharacterEditorSheet open={open} card={card} voices={['anna']} onClose={onClose} onSaved={onSaved} />
  )
  const page = await openTestPart(editor(), {
    roleplay: { createCharacter, mine: async () => [] },
  })
  const isSaveable = () => !page.find(SAVE).matches(':disabled')
  return { ...page, editor, createCharacter, onSaved, onClose, isSaveable }
}

it('sends a character as it is meant', async () => {
  const { type, click, createCharacter, onSaved, isSaveable, toasts } = await openEditor()
  await type('名字（≤24 字）', '  ')
  await type('人设正文（必填）', '守灯人')
  await type('开场白（必填）', '你来了。')
  expect(isSaveable()).toBe(false)
  await type('名字（≤24 字）', ' 阿宁 ')
  await type('一句话简介', '  ')
  await type('标签（空格分隔，至多 8 个）', '古风，治愈')
  await click(SAVE)
  expect(createCharacter.mock.calls).toEqual([
    [
      {
        name: '阿宁',
        intro: null,
        description: '守灯人',
        scenario: null,
        firstMes: '你来了。',
        mesExample: null,
        voiceId: null,
        tags: ['古风', '治愈'],
      },
    ],
  ])
  expect([toasts(), onSaved.mock.calls.length]).toEqual([['角色已创建'], 1])
})

it('keeps a refused text, also when the page goes away under it', async () => {
  const { type, click, find, show, editor, createCharacter, onSaved, toasts } = await openEditor()
  createCharacter.mockRejectedValueOnce(refusal)
  await type('名字（≤24 字）', '阿宁')
  await type('人设正文（必填）', '她从违规开始')
  await type('开场白（必填）', '你来了。')
  await click(SAVE)
  expect(find('[role=alert]').textContent).toBe(refusal.message)
  expect([toasts(), onSaved.mock.calls]).toEqual([[], []])

  await show(null)
  await show(editor())
  expect(find('人设正文（必填）')).toHaveProperty('value', '她从违规开始')
  await click(SAVE)
  expect(onSaved).toHaveBeenCalledOnce()
  await show(null)
  await show(editor())
  expect(find('人设正文（必填）')).toHaveProperty('value', '')
})

it('changes the character whose first answer was lost, and makes no second one', async () => {
  const made: OwnerRoleCard[] = []
  const createCharacter = vi.fn(async ({ name, description, firstMes }: CharacterInput) => {
    made.push(ownRoleCard({ id: 'made', name, description: description ?? '', firstMes: firstMes ?? '' }))
    throw createApiError({ code: 'NETWORK_ERROR', message: '断网' })
  })
  const update = vi.fn(async () => ownRoleCard())
  const onSaved = vi.fn()
  const { type, click } = await openTestPart(
    <CharacterEditorSheet open card={null} voices={[]} onClose={() => {}} onSaved={onSaved} />,
    { roleplay: { createCharacter, update, mine: async () => made } },
  )
  await type('名字（≤24 字）', '阿宁')
  await type('人设正文（必填）', '守灯人')
  await type('开场白（必填）', '你来了。')
  await click(SAVE)
  await type('人设正文（必填）', '守塔人')
  await click(SAVE)
  expect(update).toHaveBeenCalledWith('made', expect.objectContaining({ description: '守塔人' }))
  expect([createCharacter.mock.calls.length, onSaved.mock.calls.length]).toEqual([1, 1])
})

it('asks where another tab has written something else, and leaves the rest to it', async () => {
  const card = ownRoleCard({ name: '阿宁', description: '守灯人', firstMes: '你来了。' })
  const update = vi.fn(async () => card)
  const mine = async () => [{ ...card, name: '宁宁', description: '守塔人' }]
  const { type, click } = await openTestPart(
    <CharacterEditorSheet open card={card} voices={[]} onClose={() => {}} onSaved={() => {}} />,
    { roleplay: { update, mine } },
  )
  await type('名字（≤24 字）', '小宁')
  await click(SAVE)
  await click('你填的小宁')
  await click('保存')
  expect(update.mock.calls).toEqual([[card.id, { name: '小宁' }]])
})

it('asks before words are lost, and only then', async () => {
  const { type, click, find, has, show, editor, onClose } = await openEditor()
  await type('音色', 'anna')
  await click('关闭')
  expect(onClose).toHaveBeenCalledOnce()
  await type('标签（空格分隔，至多 8 个）', '古风')
  await click('关闭')
  expect(onClose).toHaveBeenCalledOnce()
  await click('放弃')
  expect(onClose).toHaveBeenCalledTimes(2)

  // What was given up does not come back.
  await show(editor(false))
  await show(null)
  await show(editor())
  expect(has('放弃')).toBe(false)
  expect(find('标签（空格分隔，至多 8 个）')).toHaveProperty('value', '')
})

it.each([
  [createApiError({ code: 'IMAGE_BLOCKED', message: '封面未通过机审', status: 400 }), '封面未通过机审'],
  [createNetworkError(), '可能已经收下'],
])('a cover that fails leaves the script saved', async (failure, note) => {
  const createScript = vi.fn(async (_: ScriptInput) => ({ ...ownRoleCard(), reviewAction: 'pass' as const }))
  const uploadMedia = vi.fn().mockRejectedValue(failure)
  const onSaved = vi.fn()
  const { type, click, find, perform, toasts } = await openTestPart(
    <ScriptUploadSheet open card={null} onClose={() => {}} onSaved={onSaved} />,
    { roleplay: { createScript, uploadMedia } },
  )
  await type('剧本名', ' 雪夜 ')
  await type('剧本正文（≤5 万字）', ' 【世界】雪\n')
  const picker = find('input[accept="image/*"]')
  await perform(() => {
    Object.defineProperty(picker, 'files', { value: [new File([], 'a.png')] })
    picker.dispatchEvent(new Event('change', { bubbles: true }))
  })
  await click(SAVE)
  expect(createScript.mock.calls).toEqual([[{ name: '雪夜', intro: null, scriptText: ' 【世界】雪\n' }]])
  expect([toasts(), onSaved.mock.calls.length]).toEqual([[expect.stringContaining(note)], 1])
})

it('an entry of the world book needs its words, and keeps them when it needs them no more', async () => {
  const card = ownRoleCard({ id: 'c', name: '塔子' })
  const createLore = vi.fn(async (_id: string, _: LoreInput) => loreEntry())
  const onChanged = vi.fn()
  const { type, click, find } = await openTestPart(
    <WorldBookSheet open card={card} onClose={() => {}} onChanged={onChanged} />,
    { roleplay: { lore: async () => [], createLore } },
  )
  await click('添加条目')
  await type('条目名（≤24 字）', '雾岛')
  await type('条目内容（≤2000 字）', '岛上只有一盏灯')
  expect(find(SAVE).matches(':disabled')).toBe(true)
  await type('触发词（空格分隔，至多 10 个）', '渡轮、民宿')
  expect(find(SAVE).matches(':disabled')).toBe(false)
  await click('常驻（每轮都带入）')
  createLore.mockRejectedValueOnce(refusal)
  await click(SAVE)
  expect(find('[role=alert]').textContent).toBe(refusal.message)
  await click(SAVE)
  expect(createLore.mock.calls.at(-1)).toEqual([
    'c',
    { name: '雾岛', content: '岛上只有一盏灯', mode: 'constant', keywords: ['渡轮', '民宿'], enabled: true },
  ])
  expect(onChanged).toHaveBeenCalledOnce()
})

it('opens the entry again that was being written when the page went away, and sends it whole', async () => {
  const kept = { name: '灯塔', mode: 'keyword' as const, keywords: ['灯'], enabled: false }
  const entry = loreEntry({ ...kept, content: '岛上只有一盏灯' })
  const updateLore = vi.fn(async (_card: string, _id: string, _: LoreInput) => entry)
  const book = <WorldBookSheet open card={ownRoleCard()} onClose={() => {}} onChanged={() => {}} />
  const { type, click, find, show } = await openTestPart(book, {
    roleplay: { lore: async () => [entry], updateLore },
  })
  await click('编辑')
  await type('条目内容（≤2000 字）', '岛上没有灯')
  await show(null)
  await show(book)
  expect(find('条目内容（≤2000 字）')).toHaveProperty('value', '岛上没有灯')
  await click(SAVE)
  expect(updateLore.mock.lastCall?.[2]).toEqual({ ...kept, content: '岛上没有灯' })
})

it('a waiting request can be withdrawn where no new one may be made', async () => {
  const request = (status: 'pending' | 'rejected', note: string | null) => ({
    id: `r-${status}`,
    status,
    note,
    createdAt: '',
    handledAt: null,
  })
  const script = { type: 'script', status: 'hidden', review: null, portraitUrl: null } as const
  const data = [
    ownRoleCard({ ...script, id: 'a', publishRequest: request('pending', null) }),
    ownRoleCard({ ...script, id: 'b', publishRequest: request('rejected', '太短') }),
  ]
  const withdrawPublish = vi.fn(async () => ({ request: request('pending', null) }))
  const reload = vi.fn()
  const section = (ugcPublishEnabled: boolean) => (
    <MyScriptsSection
      state={{ status: 'ready', data, reload }}
      found={data}
      gate={{ ugcPublishEnabled }}
      onOpen={() => {}}
      onEdit={() => {}}
      onLore={() => {}}
    />
  )
  const { show, has, text, click } = await openTestPart(section(true), { roleplay: { withdrawPublish } })
  expect(has('申请上架')).toBe(true)
  await show(section(false))
  expect(has('申请上架')).toBe(false)
  expect(text()).toContain('驳回理由：太短')
  await click('撤回申请')
  expect([withdrawPublish.mock.calls, reload.mock.calls.length]).toEqual([[['r-pending']], 1])
})

it('a script of one’s own can be written anew, and deleted when that is confirmed', async () => {
  const card = ownRoleCard({ id: 'a', type: 'script', name: '雪夜', intro: null, scriptText: '雪' })
  const update = vi.fn(async () => ({ ...card, reviewAction: 'pass' as const }))
  const remove = vi.fn(async () => {})
  const form = <ScriptUploadSheet open card={card} onClose={() => {}} onSaved={() => {}} />
  const list = (
    <MyScriptsSection
      state={{ status: 'ready', data: [card], reload: () => {} }}
      found={[card]}
      gate={{ ugcPublishEnabled: false }}
      onOpen={() => {}}
      onEdit={() => {}}
      onLore={() => {}}
    />
  )
  const page = await openTestPart(form, { roleplay: { mine: async () => [card], update, remove } })
  await page.type('剧本名', '雨夜')
  await page.click(SAVE)
  expect(update.mock.calls).toEqual([['a', { name: '雨夜' }]])
  await page.show(list)
  await page.click('删除')
  expect(remove).not.toHaveBeenCalled()
  await page.click('删除')
  expect([remove.mock.calls, page.toasts()]).toEqual([[['a']], ['已保存', '已删除']])
})
