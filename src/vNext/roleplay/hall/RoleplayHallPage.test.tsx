// @vitest-environment jsdom
import { describe, expect, it, vi } from 'vitest'
import type { RoleCardType } from '../../core/api/types'
import { demoUser } from '../../core/demo/session'
import { createApiError } from '../../core/errors'
import { setTeenMode } from '../../core/flags/teenMode'
import { openTestPage } from '../../testing/openTestPage'
import { laterAnswer } from '../../testing/openTestPart'
import { ownRoleCard } from '../../testing/records/roleCards'
import { RoleplayHallPage } from './RoleplayHallPage'

describe('who may come in', () => {
  const open = (settings: object) =>
    openTestPage(<RoleplayHallPage />, {
      prepare: ({ roleplay }) => void Object.assign(roleplay.settings, settings),
    })

  it('nobody in teen mode, whatever the backend says', async () => {
    setTeenMode(demoUser.id, true)
    const status = vi.fn(() => Promise.reject(createApiError({ code: 'SERVER_ERROR', message: '忙' })))
    const page = await openTestPage(<RoleplayHallPage />, { replace: { roleplay: { status } } })
    await page.until('青少年模式已开启')
    setTeenMode(demoUser.id, false)
    await page.show(<RoleplayHallPage />)
    await page.until('忙')
  })

  it('nobody while role-play is closed', async () => {
    const page = await open({ enabled: false })
    await page.until('剧本馆尚未开放')
    expect(page.has('角色空间')).toBe(false)
  })

  it('readers of characters alone while there are no scripts, and nobody writes any', async () => {
    const page = await open({ scriptsEnabled: false, ugcUploadEnabled: false })
    await page.until('今夜登台')
    expect([page.has('剧本馆'), page.has('我的角色'), page.has('创建我的角色')]).toEqual([
      false,
      false,
      false,
    ])
  })
})

it('leads back to no room that was closed meanwhile', async () => {
  const settings: object[] = []
  const page = await openTestPage(<RoleplayHallPage />, {
    prepare: ({ roleplay }) => void settings.push(roleplay.settings),
  })
  const comeBackAfter = async (change: object) => {
    await page.show(null)
    for (const setting of settings) Object.assign(setting, change)
    await page.show(<RoleplayHallPage />)
  }
  await page.until('2 本')
  await page.click('角色空间')
  await page.click('我的角色')
  await comeBackAfter({ ugcUploadEnabled: false })
  await page.until('今夜登台')
  await page.click('剧本馆')
  await comeBackAfter({ scriptsEnabled: false })
  await page.until('今夜登台')
})

it('asks for the adult confirmation before a story begins, and begins it then', async () => {
  const page = await openTestPage(<RoleplayHallPage />)
  await page.until('雾港来信')
  await page.click('雾港来信')
  await page.click('开始冒险')
  expect(page.find('确认进入')).toHaveProperty('disabled', true)
  await page.click('我已满 18 周岁，并知悉以上内容由 AI 生成')
  await page.click('确认进入')
  await page.until(() => location.hash === '#/tavern')
})

it('takes the confirmation beside the start button too', async () => {
  const page = await openTestPage(<RoleplayHallPage />)
  await page.until('雾港来信')
  await page.click('雾港来信')
  await page.click('我已满 18 周岁，并知悉以上内容由 AI 生成')
  await page.click('开始冒险')
  await page.until(() => location.hash === '#/tavern')
})

it('forgets what was asked for when the confirmation is put off', async () => {
  const answer = laterAnswer<{ attestedAt: string }>()
  const page = await openTestPage(<RoleplayHallPage />, {
    replace: { roleplay: { attest: () => answer.promise } },
  })
  await page.until('雾港来信')
  await page.click('传剧本')
  await page.click('我已满 18 周岁，并知悉以上内容由 AI 生成')
  await page.click('确认进入')
  await page.click('关闭')
  await page.perform(() => answer.resolve({ attestedAt: '' }))
  expect(page.has('剧本正文')).toBe(false)
  await page.click('传剧本')
  await page.until('剧本正文')
})

it('opens the world book again in which an entry was being written when the page went away', async () => {
  const card = ownRoleCard({ type: 'character' })
  const mine = async (type: RoleCardType) => (type === 'character' ? [card] : [])
  const page = await openTestPage(<RoleplayHallPage />, {
    replace: { roleplay: { mine, lore: async () => [] } },
  })
  await page.until('2 本')
  await page.click('角色空间')
  await page.click('我的角色')
  await page.until(() => page.has('世界书'))
  await page.click('世界书')
  await page.click('我已满 18 周岁，并知悉以上内容由 AI 生成')
  await page.click('确认进入')
  await page.until(() => page.has('添加条目'))
  await page.click('添加条目')
  await page.type('条目内容（≤2000 字）', '岛上只有一盏灯')
  // After a new sign-in the history begins anew.
  await page.show(null)
  history.replaceState(null, '', '#/roles')
  await page.show(<RoleplayHallPage />)
  await page.until(() => page.has('条目内容（≤2000 字）'))
  expect(page.find('条目内容（≤2000 字）')).toHaveProperty('value', '岛上只有一盏灯')
})

it('searches the shelf, which never holds the cards that tell fortunes', async () => {
  const page = await openTestPage(<RoleplayHallPage />)
  await page.until('2 本')
  expect(page.text()).not.toContain('星夜牌桌')
  await page.click('搜索剧本')
  await page.type('input', '驿')
  await page.until('1 本')
  await page.press('Escape')
  await page.until('2 本')
  expect(page.has('input')).toBe(false)
})

it('searches what one wrote oneself, too', async () => {
  const own = ['月球', '火星'].map((name, index) => ownRoleCard({ type: 'script', name, intro: null }, index))
  const page = await openTestPage(<RoleplayHallPage />, {
    replace: { roleplay: { mine: async () => own } },
  })
  await page.until('2 本')
  await page.click('搜索剧本')
  await page.type('input', '月球')
  const shown = () => [...page.element.querySelectorAll('.own-script:not([hidden]) b')]
  await page.until(() => shown().length === 1)
  expect(shown()[0]?.textContent).toBe('月球')
  expect(page.text()).not.toContain('没搜到这个剧本')
  await page.type('input', '雾港')
  await page.until('1 本')
  expect(page.find('.own-scripts').hidden).toBe(true)
  await page.type('input', '木星')
  await page.until('没搜到这个剧本')
})

it('keeps the chosen category for when it has scripts again', async () => {
  const page = await openTestPage(<RoleplayHallPage />)
  await page.until('2 本')
  await page.click('收藏1')
  await page.until('1 本')
  await page.click('取消收藏 长风驿')
  expect(page.find('[aria-label=剧本分类] [aria-selected=true]').textContent).toBe('全部2')
  await page.click('收藏 长风驿')
  expect(page.find('[aria-label=剧本分类] [aria-selected=true]').textContent).toBe('收藏1')
})
