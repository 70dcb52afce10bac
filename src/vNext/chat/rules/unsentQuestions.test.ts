// @vitest-environment jsdom
import { beforeEach, expect, test } from 'vitest'
import { createApiError } from '../../core/errors'
import { openComposer } from '../testing/fakeChat'
import { openTestChat, settle } from '../testing/openTestChat'

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})

const offline = async () => {
  throw createApiError({ code: 'NETWORK_ERROR', message: '断网了', retryable: true })
}
async function* offlineStream() {
  yield* []
  await offline()
}

/** The real chat and the real composer, with a connection that the test cuts. */
async function openPage() {
  const chat = openTestChat()
  const { composer } = openComposer(chat.chat, chat.demo)
  await chat.start()
  const [first, second] = chat.now().conversations.filter(({ kind }) => kind !== 'roleplay')
  if (!first || !second) throw new Error('The demo has two chats')
  const show = async (conversation: typeof first) => {
    chat.actions.switchConversation(conversation)
    await settle()
  }
  await show(first)
  const ask = async (text: string) => {
    composer.setDraft(text)
    await composer.submit(text)
  }
  const cut = () => chat.replace({ chat: { stream: offlineStream }, conversations: { create: offline } })
  const mend = () => chat.replace({ chat: chat.demo.chat, conversations: chat.demo.conversations })
  return {
    ...chat,
    composer,
    first,
    second,
    show,
    ask,
    cut,
    mend,
    draft: () => composer.store.getState().draft,
  }
}

test('questions that the server never got come back, all of them, before what was typed since', async () => {
  const { first, second, show, ask, cut, composer, draft } = await openPage()
  const photo = { id: 'photo', dataUrl: 'data:,1' }
  const sketch = { id: 'sketch', dataUrl: 'data:,2' }
  cut()
  composer.store.setState({ attachments: [photo] })
  await ask('第一问')
  composer.store.setState({ attachments: [sketch] })
  await ask('第二问')
  composer.setDraft('又写了一半')
  await show(second)
  expect(draft()).toBe('')
  // The same words elsewhere have a picture of their own.
  composer.store.setState({ attachments: [{ id: 'other', dataUrl: 'data:,3' }] })
  await ask('第一问')
  await show(first)
  expect(draft().split('\n')).toEqual(['第一问', '第二问', '又写了一半'])
  expect(composer.store.getState().attachments).toEqual([photo, sketch])
  await show(second)
  await show(first)
  expect(draft().split('\n')).toHaveLength(3)
})

test('new words for a failed question come back when they do not get through', async () => {
  const { play, now, first, second, show, ask, cut, composer, draft } = await openPage()
  play('streamfail')
  await ask('第一问')
  await show(second)
  await show(first)
  const failed = now().items.at(-1)
  if (failed) composer.restoreFailedQuestion(failed)
  cut()
  await ask('换个问法')
  await show(second)
  await show(first)
  expect(draft()).toBe('换个问法')
})

test('a question that was answered at the second try, or deleted, or both, stays away', async () => {
  const { actions, now, first, show, ask, cut, mend, composer, draft } = await openPage()
  actions.newChat()
  cut()
  await ask('再试一次')
  mend()
  actions.retry(now().items[1]?.id ?? '')
  await settle()
  expect(now().items.at(-1)?.status).toBe('completed')
  const deleteQuestion = async () => {
    const question = now().items.findLast(({ role }) => role === 'user')
    if (question) await actions.deleteMessage(question)
  }
  await deleteQuestion()
  cut()
  await ask('不要了')
  await deleteQuestion()
  const made = now().conversation
  if (!made) throw new Error('The retry makes the conversation')
  await show(first)
  actions.newChat()
  await settle()
  expect(draft()).toBe('')
  await show(made)
  expect(draft()).toBe('')
  expect(composer.memory.undelivered).toEqual([])
})

test('after a reload that finds the conversation gone, its texts go on in the new chat', async () => {
  const { actions, pass, ask, cut, composer } = await openPage()
  actions.newChat()
  await ask('你好')
  cut()
  await ask('没发出去')
  composer.setDraft('写到一半')
  await pass(600)
  // The demo begins anew with each page.
  const next = openTestChat()
  const reopened = openComposer(next.chat, next.demo).composer
  await next.start()
  expect(next.now().conversation).toBeNull()
  expect(reopened.store.getState().draft.split('\n')).toEqual(['没发出去', '写到一半'])
})
