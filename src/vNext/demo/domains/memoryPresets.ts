/*
 * Serves the user's memories and presets and the suggestion chips from the shared demo state, as
 * three separate groups of operations built from one context. Calls that change something check
 * first and then replace the list in the state with a new array, so a refused call leaves nothing
 * half done. Memories are matched by a loosened form of their text, presets by id and owner.
 * Automatic memories also depend on a per-conversation cursor that records how many messages had
 * been counted at the last extraction.
 */
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { Memory, MemorySettings } from '../../core/api/types'
import type { DemoContext } from '../engine/context'
import { notFoundError, refusal } from '../engine/errors'
import { randomUuid } from '../engine/ids'
import { memoryMatchKey, normalizeMemoryText } from '../shared/checks'
import {
  DEMO_MEMORY_DUE_AFTER,
  DEMO_MEMORY_MAX_CHARS,
  DEMO_MEMORY_MAX_ITEMS,
  DEMO_USER_PRESET_MAX,
} from '../shared/constants'
import { cutText } from '../shared/cutText'
import { checkPresetDefaultModel, validatePresetText } from '../shared/presetChecks'
import { requireConversation } from '../shared/records'
import { comparePresets, toUserPreset } from '../shared/views'
import type { StoredPreset } from '../state/types'

const MAX_DRAFT_LENGTH = 60
/**
 * Applied after the chips have been filtered, so those not currently shown take up none of the
 * places.
 */
const MAX_SUGGESTIONS = 150

/** What the user keeps for later: memories, scenes and commands; beside them the chips of a new chat. */
export function createMemoryPresetsDomain(context: DemoContext) {
  return {
    memories: createMemoryOperations(context),
    presets: createPresetOperations(context),
    suggestions: createSuggestionOperations(context),
  } satisfies Pick<QichuanApi, 'memories' | 'presets' | 'suggestions'>
}

function createMemoryOperations({ state, read, write, writeOnce, nowText }: DemoContext) {
  // Returns the very object held in the list; update and remove rely on this when they compare by
  // identity.
  function findMemory(memoryId: string): Memory {
    const memory = state.memories.find(({ id }) => id === memoryId)
    if (!memory) throw notFoundError('这条记忆')
    return memory
  }

  // Compares match keys instead of the texts, so '爱喝 Tea，不加糖' and '爱喝tea不加糖。' are the same memory.
  const findSame = (content: string) =>
    state.memories.find(memory => memoryMatchKey(memory.content) === memoryMatchKey(content))

  // Adds without looking for a duplicate; both callers use findSame beforehand. New memories go to
  // the front.
  function addMemory(memory: Pick<Memory, 'content' | 'source' | 'sourceConversationId'>): Memory {
    const added = { id: randomUuid(), ...memory, createdAt: nowText(), updatedAt: nowText() }
    state.memories = [added, ...state.memories]
    return added
  }

  return {
    list: () =>
      read(() => ({
        ...state.memorySettings,
        items: state.memories,
        max: DEMO_MEMORY_MAX_ITEMS,
        contentMax: DEMO_MEMORY_MAX_CHARS,
      })),

    create: (input, key) =>
      writeOnce('memory.create', key, input, () => {
        const content = normalizeMemoryText(input.content)
        const same = findSame(content)
        // Has to come before the limit, so that repeating a known memory succeeds even when the
        // list is full. The old record is returned unchanged, with its own source and times.
        if (same) return same
        if (state.memories.length >= DEMO_MEMORY_MAX_ITEMS) {
          throw refusal(400, 'MEMORY_LIMIT', `最多记 ${DEMO_MEMORY_MAX_ITEMS} 条，请先删掉不用的`)
        }
        return addMemory({
          content,
          source: 'manual',
          sourceConversationId: input.sourceConversationId ?? null,
        })
      }),

    update: (memoryId, content) =>
      write(() => {
        const memory = findMemory(memoryId)
        const updated = { ...memory, content: normalizeMemoryText(content), updatedAt: nowText() }
        state.memories = state.memories.map(other => (other === memory ? updated : other))
        return updated
      }),

    remove: memoryId =>
      write(() => {
        const memory = findMemory(memoryId)
        state.memories = state.memories.filter(other => other !== memory)
      }),

    clear: () =>
      write(() => {
        // The number must be taken before the list is emptied.
        const deleted = state.memories.length
        state.memories = []
        return { deleted }
      }),

    setSettings: patch =>
      write((): MemorySettings => {
        const { enabled, auto } = state.memorySettings
        // With ?? an explicit false is kept, and a setting left out keeps its present value.
        state.memorySettings = { enabled: patch.enabled ?? enabled, auto: patch.auto ?? auto }
        return state.memorySettings
      }),

    draft: (conversationId, messageId) =>
      read(() => {
        const { id } = requireConversation(state, conversationId)
        const message = state.messages.get(id)?.find(other => other.id === messageId)
        if (!message) throw notFoundError('消息')
        // Content that is not plain text, such as a message with pictures, gives an empty text and
        // so the fallback phrase below.
        const text = typeof message.content === 'string' ? message.content.replace(/\s+/g, ' ').trim() : ''
        return {
          draft: cutText(text, 0, MAX_DRAFT_LENGTH) || '用户提到的一件事',
          contentMax: DEMO_MEMORY_MAX_CHARS,
        }
      }),

    extract: conversationId =>
      write(() => {
        const { id, title, memoryOff } = requireConversation(state, conversationId)
        const { enabled, auto } = state.memorySettings
        // Other roles do not bring an extraction closer. The status is not looked at, so failed
        // messages count.
        const count = (state.messages.get(id) ?? []).filter(
          ({ role }) => role === 'user' || role === 'assistant',
        ).length
        // A conversation without a cursor starts from 0. At a step of eight, 8 - 0 is due, then 8
        // - 8 is not, and 16 - 8 is due again.
        const isDue = count - (state.memoryCursors.get(id) ?? 0) >= DEMO_MEMORY_DUE_AFTER
        // Returning here leaves the cursor where it was, so messages that arrive while memory is
        // switched off still count later.
        if (!enabled || !auto || memoryOff || !isDue) return { added: [], updated: [], reason: 'not_due' }

        // The cursor moves even if the sentence turns out to be known, or the same messages would
        // be due again on the next call.
        state.memoryCursors.set(id, count)
        const content = `用户在「${title}」里聊过的话题值得记住`
        // The sentence depends on the title alone, so two conversations with the same title share
        // one memory, and a renamed one can yield another.
        const added = findSame(content)
          ? []
          : [addMemory({ content, source: 'auto', sourceConversationId: id })]
        return { added, updated: [], reason: null }
      }),
  } satisfies QichuanApi['memories']
}

function createPresetOperations({ state, read, write, writeOnce, nowText, userId, clock }: DemoContext) {
  const isOwn = ({ ownerUserId }: StoredPreset) => ownerUserId === userId
  // The status matters for official presets, which have no owner; the user's own are visible
  // whatever theirs is.
  const isVisible = (preset: StoredPreset) =>
    isOwn(preset) || (preset.ownerUserId === null && preset.status === 'published')

  // Official presets are not found here, so update and remove answer for them just as for an
  // unknown id.
  function findOwn(presetId: string): StoredPreset {
    const preset = state.presets.find(other => other.id === presetId && isOwn(other))
    if (!preset) throw notFoundError('预设')
    return preset
  }

  return {
    list: kind =>
      read(() => ({
        items: state.presets
          .filter(preset => isVisible(preset) && (kind === undefined || preset.kind === kind))
          .sort(comparePresets)
          .map(toUserPreset),
        userMax: DEMO_USER_PRESET_MAX,
      })),

    create: (input, key) =>
      writeOnce('preset.create', key, input, () => {
        const { kind, defaultModel = null } = input
        // The type already limits the kind, but this check also holds at run time for input that
        // was not type checked.
        if (kind !== 'scene' && kind !== 'command') {
          throw refusal(400, 'INVALID_PRESET_KIND', 'kind 须为 scene 或 command')
        }
        checkPresetDefaultModel(state, defaultModel)
        const texts = validatePresetText(kind, input)
        // Scenes and commands share this one limit; official presets do not count towards it.
        if (state.presets.filter(isOwn).length >= DEMO_USER_PRESET_MAX) {
          throw refusal(
            400,
            'PRESET_LIMIT',
            `最多保存 ${DEMO_USER_PRESET_MAX} 个自建场景与指令，请先删掉不用的`,
          )
        }
        const preset: StoredPreset = {
          id: randomUuid(),
          kind,
          ...texts,
          defaultModel,
          defaultModelId: defaultModel,
          official: false,
          sortOrder: 0,
          status: 'published',
          ownerUserId: userId,
          createdAt: nowText(),
          updatedAt: nowText(),
        }
        // The place in the array does not matter, as list sorts by comparePresets.
        state.presets = [...state.presets, preset]
        return toUserPreset(preset)
      }),

    update: (presetId, patch) =>
      write(() => {
        const preset = findOwn(presetId)
        // The revision is settled before the content, so a stale save hears of the conflict and
        // not of a bad name or model.
        if (!patch.expectedUpdatedAt) {
          throw refusal(428, 'PRESET_REVISION_REQUIRED', '请刷新预设后再保存')
        }
        // The times are compared as text, so a caller must send back the updatedAt it received,
        // character for character.
        if (patch.expectedUpdatedAt !== preset.updatedAt) {
          throw refusal(409, 'PRESET_CONFLICT', '预设已在其他地方更新，请核对后重试')
        }
        // A patch without a model falls back to the stored one, which is checked again. If that
        // model has gone, even a new name is refused until the patch names another model or null.
        const { defaultModel = preset.defaultModel } = patch
        checkPresetDefaultModel(state, defaultModel)
        const texts = validatePresetText(preset.kind, {
          name: patch.name ?? preset.name,
          intro: patch.intro === undefined ? preset.intro : patch.intro,
          body: patch.body ?? preset.body,
        })
        // The time is the revision that the next save names, so that no two saves may share it.
        const updatedAt = Math.max(clock.now(), Date.parse(preset.updatedAt) + 1)
        const updated: StoredPreset = {
          ...preset,
          ...texts,
          defaultModel,
          defaultModelId: defaultModel,
          updatedAt: new Date(updatedAt).toISOString(),
        }
        state.presets = state.presets.map(other => (other === preset ? updated : other))
        return toUserPreset(updated)
      }),

    remove: presetId =>
      write(() => {
        const preset = findOwn(presetId)
        state.presets = state.presets.filter(other => other !== preset)
      }),
  } satisfies QichuanApi['presets']
}

function createSuggestionOperations({ state, read, nowText }: DemoContext) {
  return {
    list: () =>
      read(
        () => {
          const now = nowText()
          // The start belongs to the window and the end does not, so a chip ending now is already
          // gone. A missing bound leaves that side open. The bounds are compared as text, which
          // follows time order as long as they are ISO times in the same form and zone.
          const current = state.suggestions.filter(
            ({ status, startsAt, endsAt }) =>
              status === 'active' && (!startsAt || startsAt <= now) && (!endsAt || endsAt > now),
          )
          return {
            items: current
              .slice(0, MAX_SUGGESTIONS)
              .map(({ id, text, category, prompt }) => ({ id, text, category, prompt: prompt || text })),
          }
        },
        { emptyValue: { items: [] } },
      ),
  } satisfies QichuanApi['suggestions']
}
