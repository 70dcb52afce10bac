import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { Suggestion } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { DAY_MS } from '../../engine/days'
import { notFoundError, refusal } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import { newestFirst } from '../../engine/paging'
import { textOrNull } from '../../shared/textOrNull'

const MAX_TEXT = 20
const MAX_PROMPT = 200
const AUTO_LIFETIME_MS = 7 * DAY_MS

/** What the automatic generation comes up with. */
const IDEAS: readonly Pick<Suggestion, 'text' | 'prompt' | 'category'>[] = [
  { text: '夏日消暑小妙招', prompt: null, category: 'chat' },
  { text: '写一段夏夜晚风的文案', prompt: null, category: 'write' },
  {
    text: '画一片盛夏的荷塘',
    prompt: '盛夏荷塘，荷叶田田，粉色荷花半开，蜻蜓立于花尖，水面波光，清新水彩风格',
    category: 'image',
  },
]

const invalid = (message: string) => refusal(400, 'INVALID_SUGGESTION', message)

/** The chips that give users something to begin with. */
export function createSuggestionOperations(context: DemoContext) {
  const { state, clock, nowText, adminRead, write, writeOnce } = context

  return {
    suggestions: () => adminRead(() => newestFirst(state.suggestions), { emptyValue: [] }),

    createSuggestion: (input, key) =>
      writeOnce('admin.suggestion.create', key, input, () => {
        const text = input.text.trim()
        const prompt = textOrNull(input.prompt)
        const { category, startsAt = null, endsAt = null } = input
        if (text === '' || text.length > MAX_TEXT) throw invalid(`文案必填且不超过 ${MAX_TEXT} 字`)
        if (prompt && prompt.length > MAX_PROMPT) throw invalid(`提示词不超过 ${MAX_PROMPT} 字`)
        if ((category === 'image' || category === 'video') && !prompt) {
          throw invalid('文生图/视频类必须填写预填提示词')
        }
        if (startsAt && endsAt && endsAt <= startsAt) throw invalid('生效窗口的结束时间必须晚于开始时间')

        const now = nowText()
        const created: Suggestion = {
          id: randomUuid(),
          text,
          prompt,
          category,
          source: 'manual',
          status: 'active',
          startsAt,
          endsAt,
          createdByUserId: state.me.id,
          createdAt: now,
          updatedAt: now,
        }
        state.suggestions = [created, ...state.suggestions]
        return created
      }),

    retireSuggestion: suggestionId =>
      write(() => {
        const suggestion = state.suggestions.find(({ id }) => id === suggestionId)
        if (!suggestion) throw notFoundError('推荐语')
        if (suggestion.status === 'retired') return suggestion
        return Object.assign(suggestion, { status: 'retired', updatedAt: nowText() })
      }),

    suggestionAutogenStatus: () =>
      adminRead(() => ({
        ...state.suggestionAutogen,
        autoActiveCount: state.suggestions.filter(
          ({ source, status }) => source === 'auto' && status === 'active',
        ).length,
      })),

    setSuggestionAutogenEnabled: (enabled, key) =>
      writeOnce('admin.suggestion-autogen.enabled', key, { enabled }, () => {
        state.suggestionAutogen.enabled = enabled
        return { enabled }
      }),

    runSuggestionAutogen: key =>
      writeOnce('admin.suggestion-autogen.run', key, {}, () => {
        const now = nowText()
        const known = new Set(state.suggestions.map(({ text }) => text))
        const created = IDEAS.filter(({ text }) => !known.has(text)).map((idea, index): Suggestion => {
          state.suggestionAutoSeq += 1
          return {
            id: `sug-auto-${state.suggestionAutoSeq}-${index}`,
            ...idea,
            source: 'auto',
            status: 'active',
            startsAt: null,
            endsAt: new Date(clock.now() + AUTO_LIFETIME_MS).toISOString(),
            createdByUserId: null,
            createdAt: now,
            updatedAt: now,
          }
        })
        state.suggestions = [...created, ...state.suggestions]
        Object.assign(state.suggestionAutogen, { lastAttemptAt: now, lastSuccessDay: now.slice(0, 10) })
        return {
          status: 'ran',
          inserted: created.length,
          filtered: IDEAS.length - created.length,
          retired: 0,
        }
      }),
  } satisfies Partial<QichuanApi['admin']>
}
