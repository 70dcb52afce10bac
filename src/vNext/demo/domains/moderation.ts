/*
 * Builds the admin half of the demo's moderation API: a filtered event list, a summary over a time
 * window, the filter settings, the blocklist by category, and what one user wrote or made. The
 * methods share the one `state` of the demo context; lists are computed from it on each read, and
 * changes run inside `write`. Edited word lists are kept as overrides in
 * `state.blocklistOverrides`, while `lexiconView(state)` gives the categories to show. The
 * settings take their blocking categories from that same view, so both sides of the screen agree.
 */
import type { ModerationAction, ModerationEvent, ModerationSummary } from '../../core/api/types'
import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'
import { HOUR_MS } from '../engine/days'
import { notFoundError, refusal } from '../engine/errors'
import { compareText, EMPTY_PAGE, newestFirst, pageById, pageByOffset } from '../engine/paging'
import { DEMO_CLIP, mediaFile } from '../media/clip'
import { isChosen, textSearch } from '../shared/filters'
import { isLexiconRow, lexiconOverrideKey, lexiconView } from './review/lexicon'
import { validateLexiconEntries } from './review/lexiconEntries'
import { videoHistoryOf } from './review/videoHistory'

/**
 * Longest transcript handed out at once; the oldest messages beyond it are left off.
 */
const MAX_MESSAGES = 2000
/**
 * 720 hours make 30 days, the widest window a summary may cover.
 */
const MAX_HOURS = 720

/** One pixel in the colour of paper: the demo keeps no pictures of other users. */
const BLANK_PICTURE =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAIAAACQd1PeAAAADElEQVR42mN4+fgyAAVYAqC7N+ytAAAAAElFTkSuQmCC'

/**
 * The counters start at zero so that a kind without events still shows up as 0. A new event kind
 * needs its own key here, or adding to it would give NaN. Passed events count in `total` alone:
 * one pass, one flag and one block give total 3, flagged 1, blocked 1.
 */
function summaryOf(hours: number, events: readonly ModerationEvent[]): ModerationSummary {
  const byKind = { chat: 0, imggen: 0, image_edit: 0, video: 0, roleplay: 0, docedit: 0 }
  for (const { kind } of events) byKind[kind] += 1
  const countOf = (wanted: ModerationAction) => events.filter(({ action }) => action === wanted).length
  return { hours, total: events.length, flagged: countOf('flag'), blocked: countOf('block'), byKind }
}

/** The content filter: its decisions, its words, and what users wrote and made. */
export function createModerationDomain({ state, clock, adminRead, write }: DemoContext) {
  // A function rather than a constant, because the blocklist can change between calls.
  const blockRows = () => lexiconView(state).categories.filter(({ action }) => action === 'block')

  const settingsView = () => ({
    promptBlockEnabled: state.promptBlockEnabled,
    hardBlockCategories: state.hardBlockCategories,
    blockCategories: blockRows().map(({ category, termCount }) => ({ category, termCount })),
  })

  return {
    admin: {
      moderationEvents: (query = {}) =>
        adminRead(
          () => {
            const { kind, action, userId } = query
            const isFound = textSearch(query.query)
            // All four conditions must hold. 'attention' is a filter value of its own, matching
            // whatever did not pass; other values are compared with the event's action.
            const events = state.moderationEvents.filter(
              event =>
                isChosen(kind, event.kind) &&
                (action === 'attention' ? event.action !== 'pass' : isChosen(action, event.action)) &&
                isChosen(userId, event.user.id) &&
                isFound(event.content, event.user.email, event.user.displayName),
            )
            return pageByOffset(newestFirst(events), query, 10)
          },
          { emptyValue: EMPTY_PAGE },
        ),

      moderationSummary: (hours = 24) =>
        adminRead(
          () => {
            // Clamped to 1–720: 0 becomes 1 and 1000 becomes 720. The summary reports the clamped
            // number, so the caller sees which window was really counted.
            const window = Math.min(MAX_HOURS, Math.max(1, hours))
            const start = clock.now() - window * HOUR_MS
            // An event exactly at the start of the window still counts.
            const events = state.moderationEvents.filter(({ createdAt }) => Date.parse(createdAt) >= start)
            return summaryOf(window, events)
          },
          { emptyValue: summaryOf(hours, []) },
        ),

      moderationSettings: () =>
        adminRead(settingsView, {
          emptyValue: { promptBlockEnabled: false, hardBlockCategories: [], blockCategories: [] },
        }),

      updateModerationSettings: ({ promptBlockEnabled, hardBlockCategories }) =>
        write(() => {
          // A partial update: a setting of the wrong type, or left out, keeps its stored value.
          if (typeof promptBlockEnabled === 'boolean') state.promptBlockEnabled = promptBlockEnabled
          if (Array.isArray(hardBlockCategories)) {
            // Names that are not blocking categories at present are dropped without an error, and
            // the Set removes repeats while keeping first places. With only 'a' known, ['a', 'x',
            // 'a'] is stored as ['a'].
            const known = new Set(blockRows().map(({ category }) => category))
            state.hardBlockCategories = [...new Set(hardBlockCategories)].filter(name => known.has(name))
          }
          return settingsView()
        }),

      moderationBlocklist: () => adminRead(() => lexiconView(state), { emptyValue: { categories: [] } }),

      updateModerationBlocklistCategory: ({ entries, ...row }) =>
        write(() => {
          // Categories and their levels come with the lexicon, so an unknown pair is refused here
          // instead of being added as an override.
          if (!isLexiconRow(row)) {
            const level = row.action === 'block' ? '硬拦' : '观察'
            throw refusal(
              400,
              'INVALID_BLOCKLIST_CATEGORY',
              `分类「${row.category}」在 ${level} 档不存在：分类与档位跟随内置词库，不支持新增`,
            )
          }
          // The entries are validated before `set` runs, so a refused list leaves the earlier
          // override in place.
          state.blocklistOverrides.set(lexiconOverrideKey(row), validateLexiconEntries(entries))
          return lexiconView(state)
        }),

      resetModerationBlocklistCategory: row =>
        write(() => {
          // Dropping the override is the whole reset. A row that has none is left as it was,
          // without an error.
          state.blocklistOverrides.delete(lexiconOverrideKey(row))
          return lexiconView(state)
        }),

      // The id alone decides the answer; `state` is not consulted, so an unknown id gets the blank
      // picture too.
      moderationImage: async imageId => mediaFile(imageId.startsWith('vid-demo') ? DEMO_CLIP : BLANK_PICTURE),

      moderationUserConversations: (userId, query) =>
        adminRead(
          () => {
            // The sort works on the array made by the spread and the filter, not on stored data.
            // Swapped arguments put the latest update first, and the last step cuts each row to
            // four fields, leaving out the user.
            const conversations = [...state.moderationConversations.values()]
              .map(({ conversation }) => conversation)
              .filter(({ user }) => user.id === userId)
              .sort((a, b) => compareText(b.updatedAt, a.updatedAt))
              .map(({ id, title, archived, updatedAt }) => ({ id, title, archived, updatedAt }))
            return pageById(conversations, query)
          },
          { emptyValue: EMPTY_PAGE },
        ),

      moderationConversation: conversationId =>
        adminRead(() => {
          const transcript = state.moderationConversations.get(conversationId)
          if (!transcript) throw notFoundError('会话')
          const { conversation, messages } = transcript
          // A negative slice keeps the end of the talk. With 2001 messages the first is dropped
          // and the flag is true; with exactly 2000 nothing is lost and it is false.
          return {
            conversation,
            messages: messages.slice(-MAX_MESSAGES),
            messagesTruncated: messages.length > MAX_MESSAGES,
          }
        }),

      moderationUserVideos: (userId, query) =>
        adminRead(() => pageByOffset(videoHistoryOf(state, userId, clock.now()), query, 100), {
          emptyValue: EMPTY_PAGE,
        }),
    },
  } satisfies ApiPart
}
