import { test as base, expect, type Locator, type Page } from '@playwright/test'
import { skipIntroductions } from '../settledUser'

export { expect } from '@playwright/test'

export const test = base.extend({
  context: async ({ context }, use) => {
    await skipIntroductions(context)
    await use(context)
  },
})

export const textBox = (page: Page): Locator => page.getByRole('textbox', { name: '消息输入框' })
export const messages = (page: Page): Locator => page.getByRole('region', { name: '对话消息' })
export const lastMessage = (page: Page): Locator => messages(page).getByRole('article').last()

export async function say(page: Page, text: string): Promise<void> {
  await textBox(page).fill(text)
  await textBox(page).press('Enter')
}

/** The page takes the next message again. */
export async function answerEnded(page: Page): Promise<void> {
  await expect(page.getByRole('button', { name: '停止生成' })).toBeHidden()
  await expect(textBox(page)).toBeEditable()
}

/** The row of a conversation in the list; its name ends with the time. */
export const conversationRow = (page: Page, title: string): Locator =>
  page.getByRole('button', { name: new RegExp(`^${title} .*\\d:\\d\\d$`) })

export async function openConversation(page: Page, title: string): Promise<void> {
  await conversationRow(page, title).click()
  await expect(page.getByRole('heading', { name: title })).toBeVisible()
}

export async function startNewChat(page: Page): Promise<void> {
  await page.getByRole('button', { name: /^新对话/ }).click()
  await expect(page.getByRole('heading', { name: '川流不息 · 对答如流' })).toBeVisible()
}

/** What the page asked for in one turn. */
export interface AskedTurn {
  readonly request: {
    readonly content: string
    readonly files?: readonly { readonly name: string; readonly text: string }[]
  }
  readonly key: string
  readonly isStopped: boolean
}

/** Answers that the test writes, piece by piece, while the demo backend does everything else. */
export interface WrittenAnswers {
  turns(): Promise<AskedTurn[]>
  /** Waits until the page has asked so many times. */
  asked(count: number): Promise<void>
  write(text: string): Promise<void>
  complete(): Promise<void>
  breakOff(): Promise<void>
}

interface PageTurn extends AskedTurn {
  readonly events: object[]
  wake(): void
}

declare global {
  interface Window {
    writtenTurns: PageTurn[]
  }
}

/** Called before the page is opened. */
export async function writeAnswers(page: Page): Promise<WrittenAnswers> {
  await page.addInitScript(() => {
    window.writtenTurns = []
    async function* stream(
      request: AskedTurn['request'],
      { idempotencyKey, signal }: { idempotencyKey: string; signal: AbortSignal },
    ) {
      const turn = { request, key: idempotencyKey, isStopped: false, events: [] as object[], wake() {} }
      const number = window.writtenTurns.push(turn)
      signal.addEventListener('abort', () => {
        turn.isStopped = true
      })
      for (let sequence = 1; ; sequence++) {
        while (turn.events.length === 0) {
          await new Promise<void>(resolve => {
            turn.wake = resolve
          })
        }
        yield { requestId: `req-${number}`, sequence, ...turn.events.shift() }
      }
    }
    window.qcReplaceOperations = () => ({ chat: { stream } })
  })

  const send = (event: object) =>
    page.evaluate(event => {
      const turn = window.writtenTurns.at(-1)
      turn?.events.push(event)
      turn?.wake()
    }, event)

  return {
    turns: () =>
      page.evaluate(() =>
        window.writtenTurns.map(({ request, key, isStopped }) => ({ request, key, isStopped })),
      ),
    asked: async count => {
      await expect.poll(() => page.evaluate(() => window.writtenTurns.length)).toBe(count)
    },
    write: text => send({ type: 'delta', text }),
    complete: () => {
      const usage = { inputTokens: 20, outputTokens: 40, cachedInputTokens: 0, costMicrounits: 1200 }
      return send({
        type: 'completed',
        messageId: `answer-${crypto.randomUUID()}`,
        userMessageId: `question-${crypto.randomUUID()}`,
        model: 'gpt-5.6-turbo',
        usage,
      })
    },
    breakOff: () =>
      send({ type: 'failed', code: 'UPSTREAM_ERROR', message: '模型服务暂时不可用', retryable: true }),
  }
}
