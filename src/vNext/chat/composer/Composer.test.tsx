// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import { ApiContext, SessionContext, type SessionContextValue } from '../../core/contexts'
import { beginBusy, endBusy } from '../../core/flags/busy'
import { ChatPageContext, createChatPage } from '../state/chatPage'
import { ChatContext, type ChatController, type SendOutcome } from '../state/chatState'
import { Composer } from './Composer'
import { ComposerProvider } from './ComposerProvider'
import { conversation, fakeChat, model } from './testing'

let close = () => {}

beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  sessionStorage.clear()
})
afterEach(() => {
  act(() => close())
  vi.unstubAllGlobals()
})

function open(chat: ChatController) {
  const host = document.body.appendChild(document.createElement('div'))
  const root = createRoot(host)
  const session = { user: { id: 'u1' } } as SessionContextValue
  close = () => {
    root.unmount()
    host.remove()
  }
  act(() =>
    root.render(
      <ApiContext value={{} as QichuanApi}>
        <SessionContext value={session}>
          <ChatContext value={chat}>
            <ChatPageContext value={createChatPage()}>
              <ComposerProvider>
                <Composer />
              </ComposerProvider>
            </ChatPageContext>
          </ChatContext>
        </SessionContext>
      </ApiContext>,
    ),
  )
  const box = host.querySelector('textarea')
  if (!box) throw new Error('no text box')
  const type = (text: string) =>
    act(() => {
      Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value')?.set?.call(box, text)
      box.dispatchEvent(new Event('input', { bubbles: true }))
    })
  const press = (init: KeyboardEventInit) =>
    act(async () => {
      box.dispatchEvent(
        new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true, ...init }),
      )
    })
  return { host, box, type, press }
}

it('sends at Enter, but never while a word is being composed', async () => {
  const send = vi.fn(async (): Promise<SendOutcome> => 'ok')
  const { box, type, press } = open(fakeChat({}, { send }))
  type('你好')
  await press({ isComposing: true })
  await press({ keyCode: 229 })
  await press({ shiftKey: true })
  expect(send).not.toHaveBeenCalled()
  await press({})
  expect(send).toHaveBeenCalledOnce()
  expect(box.value).toBe('')
})

it('shows the tools that the model has, the effort marked by its purpose', () => {
  const chat = fakeChat({ models: [model({ capabilities: ['text', 'reasoning'] })] })
  const { host } = open(chat)
  const effort = host.querySelector('[data-purpose=effort]')
  expect(effort?.classList.contains('qc-tool-pill-icon')).toBe(true)
  act(() => chat.store.setState({ models: [model()] }))
  expect(host.querySelector('[data-purpose=effort]')).toBeNull()
})

it('refuses to send in a frozen conversation, and keeps the text', async () => {
  const send = vi.fn()
  const frozen = conversation('a', { roleplayFrozenAt: '2026-01-01' })
  const { host, box, type, press } = open(fakeChat({ conversation: frozen }, { send }))
  type('还在吗')
  await press({})
  expect(send).not.toHaveBeenCalled()
  expect(box.value).toBe('还在吗')
  expect(host.querySelector('[role=alert]')?.textContent).toContain('已被暂停')
})

it('keeps the cursor ready beside a keyboard, and never brings up the one on a screen', () => {
  const chat = fakeChat({ loading: true })
  const { box } = open(chat)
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

it('shows long text in full lines', () => {
  const { box, type } = open(fakeChat())
  box.style.cssText = 'line-height: 24px; border: 10px solid; padding: 0'
  vi.spyOn(box, 'scrollHeight', 'get').mockReturnValue(240)
  type('很长')
  expect(box.style.height).toBe('116px')
})
