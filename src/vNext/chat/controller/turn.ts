import type { ChatItem } from '../../core/api/types'
import { wasAnswered } from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { type AskedTurn, forgetAsked, isInDoubt, type Turn, turnOfAnswer } from '../rules/askedTurns'
import { localItemId, toFileDescriptors } from '../rules/conversationRules'
import type { ChatActions, SendOutcome } from '../state/chatState'
import type { CancelQueue } from './cancelQueue'
import type { ChatCore } from './chatCore'
import { isLoadingMessages } from './chatFacts'
import { type Compaction, type Message, needsCompaction } from './compaction'
import type { ConversationMemory } from './conversationMemory'
import { PAGE_LEFT, runTurn, type TurnRun } from './runTurn'
import { askedIn } from './showTalk'
import { isFailedQuestion } from './turnItems'
import { recordTurn } from './turnRecord'
import { createTurn, wordsOf } from './turnRequest'

export interface Turns
  extends Pick<ChatActions, 'send' | 'stop' | 'retry' | 'compactAndRetry' | 'regenerate'> {
  /** Ends the request without a word to the backend, which goes on writing the answer. */
  leave(): void
}

interface Running {
  readonly controller: AbortController
  requestId: string | null
}

/** Everything that asks for an answer. One turn runs at a time. */
export function createTurns(
  core: ChatCore,
  compaction: Compaction,
  cancelQueue: CancelQueue,
  memory: ConversationMemory,
): Turns {
  const { clock, userId, toast } = core
  let running: Running | null = null

  const tellNoRetry = () => toast(translate('这条已经不能就地重试了，请重新发送一次'))

  /** From here on "stop" ends what the work does. */
  async function whileStoppable<T>(work: (current: Running) => Promise<T>): Promise<T> {
    const current: Running = { controller: new AbortController(), requestId: null }
    running = current
    try {
      return await work(current)
    } finally {
      if (running === current) running = null
    }
  }

  const run = (current: Running, turn: Turn, options: Pick<TurnRun, 'hasDraft' | 'seen'>) => {
    // Asked again, it stands behind what was said since.
    const question = turn.question && { ...turn.question, createdAt: new Date(clock.now()).toISOString() }
    return runTurn(
      core,
      memory,
      { ...turn, question },
      {
        ...options,
        signal: current.controller.signal,
        onRequest: requestId => {
          current.requestId = requestId
        },
      },
    )
  }

  /** A turn that no composer waits for. */
  const runAlone = (turn: Turn, seen = ''): Promise<SendOutcome> =>
    whileStoppable(current => run(current, turn, { hasDraft: false, seen }))

  /** The turn of a failed answer, which makes room for the next attempt, with its question if the server lacks it. */
  function takeTurn(itemId: string): AskedTurn | undefined {
    const turn = turnOfAnswer(userId, itemId)
    if (!turn) return undefined
    const { items } = core.facts()
    const question = items.find(({ id }) => id === turn.question?.id) ?? turn.question
    const isTaken = (item: ChatItem) => item.id === itemId || (item === question && !item.serverId)
    core.change({ items: items.filter(item => !isTaken(item)) })
    return { ...turn, question }
  }

  /**
   * The same request, if nobody knows what became of it: who asks for it again in another way than by "retry" must not
   * pay twice either. A question that has others behind it is meant anew.
   */
  function findLost(turn: Turn): AskedTurn | undefined {
    const { conversation, items } = core.facts()
    const wanted = wordsOf(turn)
    return askedIn(userId, conversation?.id ?? null).findLast(asked => {
      const { stage, question, answerId, isWhole } = asked
      const isMeant = stage === 'returned' || !question || answerId === items.at(-1)?.id
      return isMeant && isWhole && isInDoubt(asked) && wordsOf(asked) === wanted
    })
  }

  /** What was stopped, refused or taken back here has given way to the same words that are sent now. */
  function dropReplaced(turn: Turn): void {
    const { conversation, items } = core.facts()
    for (const asked of askedIn(userId, conversation?.id ?? null)) {
      const { stage, answerId, requestId, failure } = asked
      const isLast = answerId === items.at(-1)?.id
      const isRefused = stage === 'unsent' && isLast && failure !== null && wasAnswered(failure)
      // Another model, group or search may take what was refused.
      const anyChoice = isRefused && { model: '', group: undefined, webSearch: undefined }
      const wordsIn = ({ request }: Turn) => wordsOf({ request: { ...request, ...anyChoice } })
      const isOver = isRefused || stage === 'stopped' || stage === 'returned'
      if (!isOver || wordsIn(asked) !== wordsIn(turn)) continue
      // What the server has heard of stays, with half an answer.
      if (stage !== 'stopped' || requestId === null) takeTurn(answerId)
      forgetAsked(userId, asked.key)
    }
  }

  /** Has a stored message answered anew. */
  function runAgain(turn: Turn): void {
    const lost = findLost(turn)
    void runAlone((lost && takeTurn(lost.answerId)) ?? turn)
  }

  const send: ChatActions['send'] = async (text, images, files, webSearch = 'auto', retry = null) => {
    const content = text.trim()
    const { conversation, phase, activeModelId, items } = core.facts()
    if (retry && !(conversation && items.some(item => isFailedQuestion(item, retry.messageId)))) {
      tellNoRetry()
      return 'restore_composer'
    }
    const keptCount = (retry?.imageIndexes.length ?? 0) + (retry?.fileIndexes.length ?? 0)
    const isEmpty = !content && images.length + files.length + keptCount === 0
    if (isEmpty || phase !== 'idle' || !activeModelId || isLoadingMessages(core.facts())) {
      return 'restore_composer'
    }

    const message = { content, images, files, webSearch }
    const turn = createTurn(core, {
      ...message,
      ...(retry ? { retryOf: retry.messageId, retry } : { item: questionOf(message) }),
    })
    const asked = findLost(turn)
    const lost = asked && takeTurn(asked.answerId)
    if (lost) {
      // What its new chat was to be made with does not outlive the page.
      const whole = { ...lost, creation: lost.creation ?? turn.creation }
      return whileStoppable(current => run(current, whole, { hasDraft: true }))
    }
    dropReplaced(turn)

    return whileStoppable(async current => {
      if (needsCompaction(core.facts(), { content, images, files })) {
        // The composer has let go of it, and the page may be reloaded meanwhile.
        const record = recordTurn(core, turn)
        await compactFirst()
        const { signal } = current.controller
        const hasMoved = core.facts().conversation?.id !== conversation?.id
        // The next page shows it already.
        if (signal.reason === PAGE_LEFT) return 'ok'
        if (hasMoved || signal.aborted) {
          record.end()
          core.change({ phase: 'idle' })
          return 'restore_composer'
        }
      }
      return run(current, turn, { hasDraft: true })
    })
  }

  function questionOf({ content, images, files }: Message): ChatItem {
    const descriptors = toFileDescriptors(files)
    return {
      id: localItemId('u'),
      role: 'user',
      content,
      ...(images.length > 0 && { images: [...images] }),
      ...(descriptors && { files: descriptors }),
      status: 'completed',
      createdAt: new Date(clock.now()).toISOString(),
    }
  }

  /** Whatever becomes of it, the message goes out; the page stays busy in between. */
  async function compactFirst(): Promise<void> {
    core.change({ phase: 'connecting', compacting: true })
    const outcome = await compaction.run()
    core.change({ compacting: false })
    if (outcome === 'ok') toast(translate('已自动压缩上下文'))
  }

  function retry(itemId: string): void {
    const { phase, items, conversation, activeModelId } = core.facts()
    if (phase !== 'idle') return
    // The same again under the same key: an answer that was paid for is not paid twice.
    const turn = takeTurn(itemId)
    if (turn) {
      void runAlone(turn, items.find(({ id }) => id === itemId)?.content)
      return
    }
    const question = items.find(item => item.id === itemId && isFailedQuestion(item, item.serverId))
    if (!question?.serverId || !conversation || !activeModelId) tellNoRetry()
    else {
      const { content, serverId } = question
      runAgain(createTurn(core, { content, webSearch: 'off', retryOf: serverId }))
    }
  }

  return {
    send,
    retry,

    stop() {
      running?.controller.abort()
      if (running?.requestId) cancelQueue.cancel(running.requestId)
    },

    leave: () => running?.controller.abort(PAGE_LEFT),

    async compactAndRetry(itemId) {
      if (core.facts().phase !== 'idle') return
      if (!turnOfAnswer(userId, itemId)) return tellNoRetry()
      core.change({ phase: 'connecting', compacting: true })
      const isWanted = await whileStoppable(
        async ({ controller }) => (await compaction.run()) === 'ok' && !controller.signal.aborted,
      )
      core.change({ phase: 'idle', compacting: false })
      if (!isWanted) return
      toast(translate('已压缩上下文，正在重试'))
      retry(itemId)
    },

    regenerate({ serverId }) {
      const { phase, conversation, activeModelId } = core.facts()
      if (phase !== 'idle' || !conversation || !activeModelId) return
      if (!serverId) return toast(translate('该消息还没同步完成，稍后再试'))
      runAgain(createTurn(core, { content: '', webSearch: 'off', regenerateOf: serverId }))
    },
  }
}
