import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ChatStreamRequest, StreamEvent } from '../../core/api/types'
import type { MockScenarioId } from '../../core/demo/scenarios'
import type { ChatMode } from '../../core/storage/keys'
import { createMockQichuanApi } from '../../demo'
import type { ChatClock } from './chatCore'
import { createChatController } from './createChatController'

type Replacements = { [Name in keyof QichuanApi]?: Partial<QichuanApi[Name]> }

/** Lets everything run that does not wait for the clock. */
export const settle = async () => {
  for (let turn = 0; turn < 3; turn += 1) await new Promise(resolve => setTimeout(resolve, 0))
}

/** A stream whose events the test sends one by one. */
export function scriptedStream() {
  const requests: { request: ChatStreamRequest; key: string }[] = []
  let wake = () => {}
  let events: (StreamEvent | 'end')[] = []
  let sequence = 0
  const stream: QichuanApi['chat']['stream'] = (request, { idempotencyKey }) => ({
    async *[Symbol.asyncIterator]() {
      requests.push({ request, key: idempotencyKey })
      events = []
      for (;;) {
        const event = events.shift()
        if (event === 'end') return
        if (event) yield event
        else
          await new Promise<void>(resolve => {
            wake = resolve
          })
      }
    },
  })
  const push = async (event: StreamEvent | 'end') => {
    events.push(event)
    wake()
    await settle()
  }
  return {
    stream,
    requests,
    end: () => push('end'),
    send: (event: Partial<StreamEvent> & Pick<StreamEvent, 'type'>) =>
      push({ requestId: 'req-1', sequence: ++sequence, ...event } as StreamEvent),
  }
}

/** The controller over the demo backend, with time standing still. */
export function openTestChat({
  replace = {},
  mode = 'chat',
}: {
  replace?: Replacements
  mode?: ChatMode
} = {}) {
  let time = Date.parse('2026-09-15T10:00:00+08:00')
  const now = () => time
  let scenario: MockScenarioId = 'normal'
  const demo = createMockQichuanApi({
    clock: {
      now,
      // Nobody waits, but whoever would is interrupted by an abort all the same.
      async wait(_ms, signal) {
        await null
        signal?.throwIfAborted()
      },
    },
    getScenario: () => scenario,
  })
  const api = { ...demo }
  const replaceOperations = (replacements: Replacements) => {
    for (const [name, operations] of Object.entries(replacements)) {
      Object.assign(api, { [name]: { ...demo[name as keyof QichuanApi], ...operations } })
    }
  }
  replaceOperations(replace)

  const timers = new Set<{ at: number; run: () => void }>()
  const frames = new Set<() => void>()
  const clock: ChatClock = {
    now,
    after(ms, run) {
      const timer = { at: time + ms, run }
      timers.add(timer)
      return () => timers.delete(timer)
    },
    onNextFrame(run) {
      frames.add(run)
      return () => frames.delete(run)
    },
  }

  const toasts: string[] = []
  const pages: string[] = []
  const chat = createChatController({
    api,
    userId: 'u1',
    mode,
    clock,
    toast: text => toasts.push(text),
    openPage: path => pages.push(path),
    isSignedIn: () => true,
    onReturn: () => () => {},
  })

  return {
    chat,
    /** The backend itself, without the replacements. */
    demo,
    toasts,
    pages,
    actions: chat.actions,
    now: chat.store.getState,
    replace: replaceOperations,
    play(next: MockScenarioId) {
      scenario = next
    },
    async start() {
      const stop = chat.start()
      await settle()
      return stop
    },
    nextFrame() {
      const due = [...frames]
      frames.clear()
      for (const run of due) run()
    },
    async pass(ms: number) {
      time += ms
      for (const timer of [...timers].filter(({ at }) => at <= time)) {
        timers.delete(timer)
        timer.run()
      }
      await settle()
    },
  }
}
