// @vitest-environment jsdom
import { act } from 'react'
import { afterEach, expect, it, vi } from 'vitest'
import { beginBusy, endBusy } from '../../core/flags/busy'
import { forgetUserMemory } from '../../core/userMemory'
import { openTestPart } from '../../testing/openTestPart'
import { ChatPageContext, createChatPage } from '../state/chatPage'
import { ChatContext, type ChatController, type SendOutcome } from '../state/chatState'
import { conversation, fakeChat, model } from '../testing/fakeChat'
import { Composer } from './Composer'
import { ComposerProvider } from './ComposerProvider'

afterEach(() => {
  forgetUserMemory()
  vi.unstubAllGlobals()
})

async function open(chat: ChatController) {
  const { element, type, press } = await openTestPart(
    <ChatContext value={chat}>
      <ChatPageContext value={createChatPage()}>
        <ComposerProvider>
          <Composer />
        </ComposerProvider>
      </ChatPageContext>
    </ChatContext>,
  )
  const box = element.querySelector('textarea')
  if (!box) throw new Error('no text box')
  return {
    host: element,
    box,
    type: (text: string) => type('textarea', text),
    press: (init: KeyboardEventInit) => press('Enter', init),
  }
}

it('sends at Enter, but never while a word is being composed', async () => {
  const send = vi.fn(async (): Promise<SendOutcome> => 'ok')
  const { box, type, press } = await open(fakeChat({}, { send }))
  await type('你好')
  await press({ isComposing: true })
  await press({ keyCode: 229 })
  await press({ shiftKey: true })
  expect(send).not.toHaveBeenCalled()
  await press({})
  expect(send).toHaveBeenCalledOnce()
  expect(box.value).toBe('')
})

it('shows the tools that the model has, the effort marked by its purpose', async () => {
  const chat = fakeChat({ models: [model({ capabilities: ['text', 'reasoning'] })] })
  const { host } = await open(chat)
  const effort = host.querySelector('[data-purpose=effort]')
  expect(effort?.classList.contains('qc-tool-pill-icon')).toBe(true)
  act(() => chat.store.setState({ models: [model()] }))
  expect(host.querySelector('[data-purpose=effort]')).toBeNull()
})

it('refuses to send in a frozen conversation, and keeps the text', async () => {
  const send = vi.fn()
  const frozen = conversation('a', { roleplayFrozenAt: '2026-01-01' })
  const { host, box, type, press } = await open(fakeChat({ conversation: frozen }, { send }))
  await type('还在吗')
  await press({})
  expect(send).not.toHaveBeenCalled()
  expect(box.value).toBe('还在吗')
  expect(host.querySelector('[role=alert]')?.textContent).toContain('已被暂停')
})

it('keeps the cursor ready beside a keyboard, and never brings up the one on a screen', async () => {
  const chat = fakeChat({ loading: true })
  const { box } = await open(chat)
  const visit = (number: number) => act(() => chat.store.setState({ loading: false, visit: number }))
  visit(1)
  expect(document.activeElement).not.toBe(box)

  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  beginBusy()
  visit(2)
  expect(document.activeElement).not.toBe(box)
  endBusy()
  expect(document.activeElement).toBe(box)

  const search = document.body.appendChild(document.createElement('input'))
  search.focus()
  visit(3)
  expect(document.activeElement).toBe(search)
  search.remove()
})

it('shows long text in full lines', async () => {
  const { box, type } = await open(fakeChat())
  box.style.cssText = 'line-height: 24px; border: 10px solid; padding: 0'
  vi.spyOn(box, 'scrollHeight', 'get').mockReturnValue(240)
  await type('很长')
  expect(box.style.height).toBe('116px')
})

it.each([
  ['a screenshot', '', true],
  ['a picture file that was copied on a Mac', 'a.png\n', true],
  ['a table, which brings a picture of itself', '苹果\t3', false],
])('takes the picture from %s: %j, %s', async (_source, text, isPicture) => {
  const { box } = await open(fakeChat())
  const clipboardData = { files: [new File(['x'], 'a.png', { type: 'image/png' })], getData: () => text }
  const paste = Object.assign(new Event('paste', { bubbles: true, cancelable: true }), { clipboardData })
  act(() => void box.dispatchEvent(paste))
  expect(paste.defaultPrevented).toBe(isPicture)
})
