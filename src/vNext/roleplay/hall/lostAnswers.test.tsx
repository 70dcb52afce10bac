// @vitest-environment jsdom
import { expect, it } from 'vitest'
import type { RoleplayApi } from '../../core/api/QichuanApi'
import { createApiError } from '../../core/errors'
import type { DemoState } from '../../demo/state/types'
import { openTestPage } from '../../testing/openTestPage'
import { RoleplayHallPage } from './RoleplayHallPage'

const timeout = createApiError({ code: 'SERVER_ERROR', message: '服务暂时不可用', status: 504 })

/** The hall behind a gateway that gives up waiting for one answer, which the backend has given. */
async function openHall() {
  const states: DemoState[] = []
  const page = await openTestPage(<RoleplayHallPage />, { prepare: state => void states.push(state) })
  const roleplay: Record<string, (...args: never[]) => Promise<unknown>> = Object(page.api.roleplay)
  const lose = (name: keyof RoleplayApi) => {
    const answer = roleplay[name]
    roleplay[name] = async (...args) => {
      Object.assign(roleplay, { [name]: answer })
      await answer?.(...args)
      throw timeout
    }
  }
  await page.until('雾港来信')
  const [state] = states
  return {
    ...page,
    lose,
    ownScripts: () => state?.roleplay.cards.filter(card => card.userId !== null) ?? [],
    state,
  }
}

it('does nothing twice, and shows nothing as undone, whichever answer is lost', async () => {
  const { lose, click, type, until, find, has, toasts, ownScripts, state } = await openHall()
  const save = '保存（先过机审）'
  const tryTwice = async (button: string) => {
    await click(button)
    await until(() => !find(button).matches(':disabled'))
    expect(toasts().at(-1)).toContain('可能已经生效')
    await click(button)
  }

  await click('传剧本')
  await click('我已满 18 周岁，并知悉以上内容由 AI 生成')
  lose('attest')
  await tryTwice('确认进入')
  await until('剧本正文')

  await type('剧本名', '雪夜')
  await type('剧本正文（≤5 万字）', '雪')
  lose('createScript')
  await tryTwice(save)
  await until('申请上架')
  expect(ownScripts()).toHaveLength(1)

  lose('favorite')
  await click('收藏 雾港来信')
  lose('requestPublish')
  await click('申请上架')
  await until('申请上架中')
  lose('withdrawPublish')
  await click('撤回申请')
  await until('仅自用')
  lose('remove')
  await click('删除')
  await click('删除')
  await until(() => !has('世界书'))
  expect(has('取消收藏 雾港来信')).toBe(true)

  const stories = () => state?.conversations.length ?? 0
  const before = stories()
  await click('雾港来信')
  lose('startConversation')
  await tryTwice('开始冒险')
  await until(() => location.hash === '#/tavern')
  expect(stories()).toBe(before + 1)
})
