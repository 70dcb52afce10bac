// @vitest-environment jsdom
import { describe, expect, it, vi } from 'vitest'
import { createApiError } from '../../../core/errors'
import { laterAnswer, openTestPart } from '../../../testing/openTestPart'
import { createActionKeys, type KeyLife } from './actionKeys'
import { type ActionOptions, useAction } from './useAction'

const refused = createApiError({ code: 'CONFLICT', message: '已被占用', status: 409 })
/**
 * Without an answer the write may or may not have taken effect, whereas the 409 above is a
 * definite refusal.
 */
const lost = createApiError({ code: 'NETWORK_ERROR', message: '断网了' })

describe('the idempotency key', () => {
  // Each row gives the key's life, the case, the input asked with the second time, the failure in
  // between, and whether the first key must come back.
  it.each<[KeyLife, string, unknown, unknown, boolean]>([
    ['unchanged', 'the same input after a refusal', { n: 1 }, refused, true],
    ['unchanged', 'other input', { n: 2 }, lost, false],
    ['success', 'other input', { n: 2 }, refused, true],
    ['answer', 'the same input after a lost answer', { n: 1 }, lost, true],
    ['answer', 'the same input after a refusal', { n: 1 }, refused, false],
  ])('that lives until "%s", for %s', (life, _case, input, error, isKept) => {
    const keys = createActionKeys('redeem', life)
    const first = keys.keyFor('code', { n: 1 })
    keys.failed('code', error)
    expect(keys.keyFor('code', input) === first).toBe(isKept)
    // Keys belong to a target: even the same input gets another key under 'other'.
    expect(keys.keyFor('other', input)).not.toBe(first)
    // Success ends the key under each of the three lives, so even the first input then gets a new
    // one.
    keys.succeeded('code')
    expect(keys.keyFor('code', { n: 1 })).not.toBe(first)
  })
})

function Saver({ options }: { options: ActionOptions<string, string> }) {
  const save = useAction(options)
  return (
    <>
      <button type="button" onClick={() => save.run('text')}>
        save
      </button>
      <output>{save.busy ? 'busy' : save.error?.message}</output>
    </>
  )
}

it('runs once however often it is pressed, and then tells the screen', async () => {
  const answer = laterAnswer<string>()
  const send = vi.fn(() => answer.promise)
  const onDone = vi.fn()
  const page = await openTestPart(<Saver options={{ send, onDone }} />)
  await page.click('save')
  // The answer is still open here, so this press must return at the running check before it
  // reaches `send`.
  await page.click('save')
  expect(page.text()).toContain('busy')
  await page.perform(() => answer.resolve('done'))
  expect(send).toHaveBeenCalledOnce()
  expect(onDone).toHaveBeenCalledExactlyOnceWith('done', 'text')
})

it('shows a failure beside the form or as a toast, and none to the next user', async () => {
  const inline = (error: { code: string }) => error.code === 'CONFLICT'
  const send = vi.fn<() => Promise<string>>().mockRejectedValueOnce(refused).mockRejectedValueOnce(lost)
  const page = await openTestPart(<Saver options={{ send, inline }} />)
  await page.click('save')
  expect([page.text(), page.toasts()]).toEqual([expect.stringContaining('已被占用'), []])
  await page.click('save')
  // The toast does not carry the bare message of `lost`: a failure in doubt is reworded to say
  // that the write may have taken effect. The text is down to the button's label because a new run
  // clears the earlier inline error.
  const inDoubt = [expect.stringContaining('可能已经生效')]
  expect([page.text(), page.toasts()]).toEqual(['save', inDoubt])

  const answer = laterAnswer<string>()
  send.mockReturnValue(answer.promise)
  await page.click('save')
  // The user changes while the call is on its way. The refusal then finds another user id and ends
  // before the toast, so the list still holds only the earlier one.
  await page.perform(() => page.session.clear())
  await page.perform(() => answer.reject(refused))
  expect(page.toasts()).toEqual(inDoubt)
})

it.each([
  ['before it was sent', false, '断网了'],
  ['on its way', true, '可能已经生效'],
])('says what may have become of a write whose line broke %s', async (_, hadLine, said) => {
  const line = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(hadLine)
  const answer = laterAnswer<string>()
  const page = await openTestPart(<Saver options={{ send: () => answer.promise }} />)
  await page.click('save')
  // The line is down in both rows by the time the call fails. Only its state before sending
  // differs, which is why the hook has to note that before it calls `send`.
  line.mockReturnValue(false)
  await page.perform(() => answer.reject(lost))
  line.mockRestore()
  expect(page.toasts()).toEqual([expect.stringContaining(said)])
})
