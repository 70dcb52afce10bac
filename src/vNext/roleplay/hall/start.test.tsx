// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'
import type { RoleplayStart } from '../../core/api/types'
import { demoUser } from '../../core/demo/session'
import { createApiError } from '../../core/errors'
import { takeChatHandoff } from '../../core/flags/handoffs'
import { type Answer, laterAnswer, openTestPart, type TestPage } from '../../testing/openTestPart'
import { conversation } from '../../testing/records/conversations'
import { useResumeRoleplay, useStartRoleplay } from './useStartRoleplay'

let answers: Answer<RoleplayStart>[]
let page: TestPage
const startConversation = vi.fn((..._: [string, string | undefined, string]) => {
  const answer = laterAnswer<RoleplayStart>()
  answers.push(answer)
  return answer.promise
})
const keys = () => startConversation.mock.calls.map(([, , key]) => key)
const succeed = (id: string) =>
  page.perform(() => answers.at(-1)?.resolve({ conversation: { id } } as RoleplayStart))
const fail = () =>
  page.perform(() => answers.at(-1)?.reject(createApiError({ code: 'SERVER_ERROR', message: '忙' })))

function Cards() {
  const { start, startingId } = useStartRoleplay()
  const resume = useResumeRoleplay()
  return (
    <>
      {['a', 'b'].map(id => (
        <button key={id} type="button" onClick={() => start({ id })}>
          {id}
        </button>
      ))}
      <button
        type="button"
        aria-label="a 续上回"
        onClick={() => resume(conversation({ id: 'v1', characterId: 'a' }))}
      />
      <output>{startingId}</output>
    </>
  )
}

beforeEach(async () => {
  answers = []
  startConversation.mockClear()
  page = await openTestPart(<Cards />, { roleplay: { startConversation } }, { strict: true })
})

it('makes one story of quick taps and of retries, and a new one after a success', async () => {
  await page.click('a')
  await page.click('a')
  await page.click('b')
  expect(startConversation).toHaveBeenCalledTimes(1)
  await fail()
  expect(page.toasts()).toEqual(['忙'])

  await page.click('a')
  await succeed('v1')
  expect(location.hash).toBe('#/tavern')
  expect(takeChatHandoff(demoUser.id)).toMatchObject({ conversation: { id: 'v1' } })
  await page.click('a')
  await fail()
  await page.click('b')
  const [first, retry, next, other] = keys()
  expect(retry).toBe(first)
  expect(new Set([first, next, other]).size).toBe(3)
})

it('never leads the next user into a story of the last one', async () => {
  await page.click('a')
  expect(page.text()).toBe('aba')
  await page.perform(() => page.session.clear())
  expect(page.text()).toBe('ab')
  await succeed('v1')
  expect([location.hash, takeChatHandoff(demoUser.id), page.toasts()]).toEqual(['', null, []])
})

it('stays where it is when the card was closed meanwhile', async () => {
  await page.click('a')
  await page.show(null)
  await succeed('v1')
  expect([location.hash, takeChatHandoff(demoUser.id)]).toEqual(['', null])
})

it('makes no second story when the card is closed and opened again meanwhile', async () => {
  await page.click('a')
  await page.show(null)
  await page.show(<Cards />)
  await page.click('a')
  const [first, again] = keys()
  expect(again).toBe(first)
})

it('begins another story once the one whose answer was lost has been opened from a list', async () => {
  await page.click('a')
  await fail()
  await page.click('a 续上回')
  await page.click('a')
  const [lost, another] = keys()
  expect(another).not.toBe(lost)
})
