/*
 * Keeps the state of a factory and its stored draft in step. At the start the draft is laid over
 * the initial values; afterwards change merges an update, fits the settings to the video model and
 * saves if a drafted field has changed. Calling setState on the store itself skips both the
 * fitting and the saving, which suits flags that the draft does not hold.
 */
import { createStore, type StoreApi } from 'zustand/vanilla'
import { EMPTY_FACTORY, type FactoryState } from './factoryState'
import { fitSettings, videoModelOf } from './seriesPlan'
import {
  type DraftShot,
  factoryDraftKey,
  newShotUid,
  readStoryboardDraft,
  type StoryboardDraft,
  shouldKeepFactoryDraft,
  writeStoryboardDraft,
} from './storyboardDraft'

/** The state of a factory and its draft, which changes with it. */
export interface FactoryStore {
  readonly store: StoreApi<FactoryState>
  readonly read: () => FactoryState
  /** Answers whether the tab holds everything now. */
  readonly change: (next: Partial<FactoryState>) => boolean
  readonly changeShot: (uid: string, next: Partial<DraftShot>) => boolean
}

export function createFactoryStore(userId: string | null, initial: Partial<FactoryState>): FactoryStore {
  // Without a user there is no draft: nothing is read, and save answers true at once.
  const draftKey = userId && factoryDraftKey(userId)
  const draft = draftKey ? readStoryboardDraft(draftKey) : null
  // Later spreads win, so the draft overrules initial. shotCount and storyModelId are not drafted
  // and come from initial.
  const store = createStore<FactoryState>(() =>
    fitSettings({ ...EMPTY_FACTORY, ...initial, ...(draft && stateOfDraft(draft)) }),
  )
  const read = store.getState
  /** An empty factory leaves alone what it has not read. */
  let ownsDraft = draft !== null

  function save(): boolean {
    if (!draftKey) return true
    const state = read()
    // shotCount means the listed shots here, not the number wished for: 4 wished and none listed
    // counts as 0, and the story decides.
    const isWorthKeeping = shouldKeepFactoryDraft({
      ...state,
      shotCount: state.shots.length,
      acceptedCount: state.shots.filter(shot => shot.state === 'accepted').length,
    })
    if (!isWorthKeeping && !ownsDraft) return true
    ownsDraft = isWorthKeeping
    // Null removes the stored draft, as when the last open shot is accepted.
    return writeStoryboardDraft(draftKey, isWorthKeeping ? draftOfState(state) : null)
  }

  const change: FactoryStore['change'] = next => {
    const before = read()
    store.setState(fitSettings({ ...before, ...next }))
    return isSameDraft(before, read()) || save()
  }
  return {
    store,
    read,
    change,
    // map makes a new array even for an unknown uid, so every call counts as a change of the
    // draft.
    changeShot: (uid, next) =>
      change({ shots: read().shots.map(shot => (shot.uid === uid ? { ...shot, ...next } : shot)) }),
  }
}

const stateOfDraft = (draft: StoryboardDraft): Partial<FactoryState> => ({
  ...draft.settings,
  story: draft.story,
  seriesId: draft.seriesId,
  title: draft.title,
  characterCard: draft.characterCard,
  shots: draft.shots.map((shot, position) => ({
    ...shot,
    uid: shot.uid ?? newShotUid(),
    shotIndex: shot.shotIndex ?? position,
  })),
  isRoleLost: draft.hadRoleImage && !draft.settings?.roleDataUrl && draft.shots.length > 0,
})

const draftOfState = (state: FactoryState): StoryboardDraft => ({
  story: state.story,
  seriesId: state.seriesId,
  title: state.title,
  characterCard: state.characterCard,
  hadRoleImage: state.roleDataUrl !== null || state.isRoleLost,
  settings: {
    modelId: state.modelId || (videoModelOf(state)?.id ?? ''),
    seconds: state.seconds,
    ratio: state.ratio,
    generateAudio: state.generateAudio,
    skipRoleRef: state.skipRoleRef,
    roleDataUrl: state.roleDataUrl,
  },
  shots: state.shots,
})

const DRAFTED = [
  ...(['story', 'seriesId', 'title', 'characterCard', 'shots'] as const),
  ...(['modelId', 'seconds', 'ratio', 'generateAudio', 'skipRoleRef', 'roleDataUrl'] as const),
]

/**
 * The model in effect is compared too, because the draft stores its id while modelId is still
 * empty. A new default model must therefore be saved.
 */
const isSameDraft = (before: FactoryState, after: FactoryState): boolean =>
  DRAFTED.every(name => before[name] === after[name]) && videoModelOf(before) === videoModelOf(after)
