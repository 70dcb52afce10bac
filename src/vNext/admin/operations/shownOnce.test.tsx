// @vitest-environment jsdom
import { expect, it } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import { demoAuthResult } from '../../core/demo/session'
import { laterAnswer } from '../../testing/laterAnswer'
import { openTestPage } from '../../testing/openTestPage'
import { AdminCodesPage } from './codes/AdminCodesPage'
import { AdminInvitesPage } from './invites/AdminInvitesPage'
import { AdminUsersPage } from './users/AdminUsersPage'

type Write = 'createRechargeCodes' | 'createInvite' | 'resetUserPassword'

it.each<[Write, React.ReactNode, presses: string[], secret: string]>([
  ['createRechargeCodes', <AdminCodesPage key="codes" />, ['生成充值码', '生成'], '充值码'],
  ['createInvite', <AdminInvitesPage key="invites" />, ['新建大众邀请码', '创建'], '邀请码'],
  ['resetUserPassword', <AdminUsersPage key="users" />, ['重置密码', '生成临时密码'], '临时密码'],
])(
  '%s: the secret is there again though the sign-in ended before the answer',
  async (write, shown, presses, name) => {
    const page = await openTestPage(shown)
    const carryOut = page.api.admin[write] as (...args: unknown[]) => Promise<unknown>
    const connection = laterAnswer<void>()
    const later = async (...args: unknown[]) => {
      const answer = await carryOut(...args)
      await connection.promise
      return answer
    }
    page.replace({ admin: { [write]: later } as Partial<QichuanApi['admin']> })
    for (const press of presses) await page.click(press)
    await page.show(null)
    await page.perform(() => page.session.clear())
    await page.perform(() => connection.resolve())
    await page.perform(() => page.session.save(demoAuthResult))
    await page.show(shown)
    expect((page.find(name) as HTMLInputElement).value).toMatch(/\w{4}/)
  },
)
