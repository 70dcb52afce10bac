/*
 * Builds the object that carries a story to a storyboard and then sends its shots off to become
 * videos. State sits in the store from createFactoryStore, whose change also fits the settings and
 * saves the draft; a few passing flags are set on the store directly. generateStoryboard fills the
 * list of shots, submitSeries hands that list to submitSeriesShots, and accepted shots come back
 * through accept, which updates the shot before the page hears of it. writingSince and isShooting
 * keep the two long jobs from overlapping.
 */
import type { StoreApi } from 'zustand/vanilla'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { StoryboardInput } from '../../core/api/types'
import { toApiError, wasAnswered, writeFailure } from '../../core/errors'
import { serverNow } from '../../core/serverClock'
import { deviceStorage } from '../../core/storage/safe'
import { readAgainInDoubt } from '../../shell/kit/data/doubt'
import { createSubmissionKey } from '../../shell/kit/data/submissionKey'
import { compressImageToDataUrl } from '../../shell/kit/device/compressImage'
import { isDefiniteFailure, isOutcomeUnknownCode } from '../shared/outcomes'
import {
  EMPTY_SLOT_JOBS,
  isSlotJobCurrent,
  withoutSlotJob,
  withoutSlotJobIfCurrent,
  withSlotJob,
} from '../shared/slotJobs'
import { dropPlannedShot, notePlannedShots } from '../videos/tasks/plannedShots'
import type { VideoFactoryProps } from './factoryProps'
import {
  DEFAULT_SERIES_SHOTS,
  type FactoryModels,
  type FactoryShot,
  type FactoryState,
  NO_SERIES,
  ROLE_IMAGE_SLOT,
} from './factoryState'
import { createFactoryStore } from './factoryStore'
import { hasStoredRequest, MAX_SERIES_SHOTS, planSeries, storyModelOf } from './seriesPlan'
import {
  acceptedShot,
  factoryDraftKey,
  MAX_SHOT_INDEX,
  newShotUid,
  recordLateShotAcceptance,
} from './storyboardDraft'
import {
  awaitingTurn,
  runEndText,
  type ShotAccepted,
  type ShotMemory,
  submitSeriesShots,
} from './submitSeriesShots'

/** The page around the factory, as it is at the moment. */
export interface FactoryHost
  extends Pick<
    VideoFactoryProps,
    'wallet' | 'onWallet' | 'onSeriesCreated' | 'onShotAccepted' | 'onBatchDone'
  > {
  readonly api: Pick<QichuanApi['videos'], 'storyboard' | 'generate' | 'uploadReferenceImage'>
  /** Shows a short message, already translated. */
  readonly say: (text: string) => void
  /** Whether the factory's user is still signed in. */
  readonly isSignedIn: () => boolean
  /** The studio may be open without its factory. */
  readonly isPageOpen: () => boolean
}

interface FactoryOptions {
  readonly userId: string | null
  /**
   * Called afresh at each use, since the page may have changed while a request was awaited.
   */
  readonly host: () => FactoryHost
  readonly models?: FactoryModels
  /** The factory that is open now, where this one has been left. */
  readonly successor?: () => Factory | undefined
  readonly compress?: (file: Blob) => Promise<string>
}

/** A story on its way to becoming a series of shots. */
export interface Factory {
  readonly store: StoreApi<FactoryState>
  /** What the user writes and chooses. */
  set(change: Partial<FactoryState>): void
  setModels(models: FactoryModels): void
  chooseStoryModel(id: string): void
  generateStoryboard(): Promise<void>
  /** Lets go of the series; the story and the settings stay. */
  leaveSeries(): void
  editShot(uid: string, text: Partial<Pick<FactoryShot, 'prompt' | 'line'>>): void
  removeShot(uid: string): void
  addShot(): void
  pickRole(file: Blob): Promise<void>
  removeRole(): void
  submitSeries(): Promise<void>
  acceptShot(uid: string, requestKey: string, accepted: ShotAccepted): void
  /** Ends the run after the request that is on its way. */
  leave(): void
}

const storyModelKey = (userId: string) => `qc.videos.factory.sbmodel.${userId}`

export function createFactory({
  userId,
  host,
  models,
  successor,
  compress = compressImageToDataUrl,
}: FactoryOptions): Factory {
  // The key belongs to the exact text of an order, so the same text must be passed to keyFor and
  // forget.
  const storyboardOrder = createSubmissionKey(`${factoryDraftKey(userId ?? '')}.order`, 'storyboard')
  // The unanswered text is the JSON of a StoryboardInput, as generateStoryboard wrote it; with
  // none, the text 'null' parses to null.
  const lostOrder: StoryboardInput | null = JSON.parse(storyboardOrder.unanswered() ?? 'null')
  const factory = createFactoryStore(userId, {
    ...models,
    // Another number would order, and pay for, another storyboard.
    shotCount: lostOrder?.shots ?? DEFAULT_SERIES_SHOTS,
    storyModelId: (userId && deviceStorage.get(storyModelKey(userId))) || '',
  })
  const { store, read, change, changeShot } = factory
  // Outlives a single run, so a second submitSeries gets what an earlier one left here. Entries of
  // a shot go when it is accepted or removed.
  const memory: ShotMemory = { references: new Map(), requests: new Map() }
  // Compared by identity: each run makes its own empty object and is wanted while this variable
  // still holds it.
  let currentRun = {}
  let lastRoleJob = 0

  function forgetShots() {
    memory.references.clear()
    memory.requests.clear()
  }

  function report({ line }: FactoryShot, { task, wallet }: ShotAccepted) {
    host().onWallet(wallet)
    host().onShotAccepted(task, line)
  }

  // The shot is marked as accepted, and its request dropped from the draft, before the page is
  // told. hasStoredRequest then no longer counts it.
  function accept(shot: FactoryShot, accepted: ShotAccepted) {
    changeShot(shot.uid, acceptedShot(shot, accepted.task.id))
    memory.references.delete(shot.uid)
    memory.requests.delete(shot.uid)
    report(shot, accepted)
  }

  /** Another role picture, or none: what was uploaded for the shots is of the old one. */
  function replaceRole(roleDataUrl: string | null) {
    // The requests stay: they may already be paid for, whatever picture comes next.
    memory.references.clear()
    change({ roleDataUrl, skipRoleRef: false, uploadFailure: null, isRoleLost: false })
  }

  return {
    store,
    set: change,

    setModels(next) {
      const { chatModels, videoModels, defaultVideoModelId } = read()
      const isSame =
        isSameList(next.chatModels, chatModels) &&
        isSameList(next.videoModels, videoModels) &&
        next.defaultVideoModelId === defaultVideoModelId
      // change puts a new state object into the store even for equal values, so the comparison
      // spares subscribers a needless call.
      if (!isSame) change(next)
    },

    chooseStoryModel(storyModelId) {
      change({ storyModelId })
      if (userId) deviceStorage.set(storyModelKey(userId), storyModelId)
    },

    async generateStoryboard() {
      const state = read()
      const story = state.story.trim()
      const model = storyModelOf(state)
      // A new board replaces all shots. That must wait while another is being written, while shots
      // are being sent, or while a shot still holds a request that may be paid for.
      const isFree = state.writingSince === null && !state.isShooting && !hasStoredRequest(state)
      if (story === '' || !model || !isFree) return
      // Set before the first await, so a second press finds writingSince filled and returns.
      change({ writingSince: Date.now(), storyError: null })
      // JSON.stringify keeps this order of fields, and the key goes with the resulting text.
      // Trimming the story keeps outer spaces from making a different order.
      const body: StoryboardInput = { story, shots: state.shotCount, model: model.id }
      const payload = JSON.stringify(body)
      try {
        const board = await host().api.storyboard(body, storyboardOrder.keyFor(payload))
        // Every press asks for a series of its own. Only one whose answer was lost is asked for again.
        storyboardOrder.forget(payload)
        // The finally block still runs on this return and clears writingSince.
        if (!host().isSignedIn()) return
        const { seriesId, title, characterCard } = board
        forgetShots()
        // One change swaps the whole series, so the draft is not saved with new shots under an old
        // seriesId. The role picture itself stays.
        change({
          seriesId,
          title,
          characterCard,
          shots: board.shots.map(({ prompt, line }, shotIndex) => newShot(shotIndex, prompt, line)),
          isRoleLost: false,
          uploadFailure: null,
          skipRoleRef: false,
        })
        host().onWallet(board.wallet)
        const createdAt = new Date(serverNow()).toISOString()
        host().onSeriesCreated({ id: seriesId, title, story, characterCard, createdAt })
      } catch (failure) {
        const error = writeFailure(toApiError(failure), true)
        // After any other failure the key is kept, and pressing again with the same story, count
        // and model sends the same order under it.
        if (isDefiniteFailure(error, true) || isOutcomeUnknownCode(error.code))
          storyboardOrder.forget(payload)
        if (!wasAnswered(error)) readAgainInDoubt()
        if (error.code !== 'ABORTED') store.setState({ storyError: error.message })
      } finally {
        // Runs on every way out. The desk listens for this null to let go of a factory that was
        // left while its storyboard was being written.
        store.setState({ writingSince: null })
      }
    },

    leaveSeries() {
      forgetShots()
      change({ ...NO_SERIES, balanceError: null, uploadFailure: null, skipRoleRef: false })
    },

    // A stored request survives the edit, as only the text, state and error are replaced;
    // hasStoredRequest still counts the shot.
    editShot: (uid, text) => void changeShot(uid, { ...text, state: 'pending', error: undefined }),

    removeShot(uid) {
      const { shots, seriesId } = read()
      const removed = shots.find(shot => shot.uid === uid)
      if (userId && seriesId && removed) dropPlannedShot(userId, seriesId, removed)
      // With an unknown uid, removed is undefined and no shot is filtered out.
      change({ shots: shots.filter(shot => shot !== removed) })
      memory.references.delete(uid)
      memory.requests.delete(uid)
    },

    addShot() {
      // Shots numbered 0, 1 and 3 give 4, not 3 by their count. In an empty list the -1 makes the
      // first number 0.
      const { shots } = read()
      // A removed shot leaves a gap: every shot keeps its number for good.
      const shotIndex = 1 + Math.max(-1, ...shots.map(shot => shot.shotIndex))
      if (mayAddShot(shots)) change({ shots: [...shots, newShot(shotIndex)] })
    },

    async pickRole(file) {
      // Each pick takes a higher number, by which a slow compression can tell that a later pick or
      // a removal has overtaken it.
      lastRoleJob += 1
      const job = lastRoleJob
      const isCurrent = () => isSlotJobCurrent(read().roleJobs, ROLE_IMAGE_SLOT, job)
      change({ roleError: null, roleJobs: withSlotJob(read().roleJobs, ROLE_IMAGE_SLOT, job) })
      try {
        const picture = await compress(file)
        // A stale picture is dropped without a word, and so is a stale error below.
        if (isCurrent()) replaceRole(picture)
      } catch (failure) {
        if (isCurrent()) change({ roleError: toApiError(failure).message })
      }
      change({ roleJobs: withoutSlotJobIfCurrent(read().roleJobs, ROLE_IMAGE_SLOT, job) })
    },

    removeRole() {
      // The job goes first, so a compression still under way is no longer current and cannot bring
      // a picture back.
      change({ roleError: null, roleJobs: withoutSlotJob(read().roleJobs, ROLE_IMAGE_SLOT) })
      replaceRole(null)
    },

    async submitSeries() {
      // Planned again from the present state and wallet, so a press on an outdated button is
      // checked too.
      const { model, canSubmitSeries } = planSeries(read(), host().wallet)
      if (!model || !canSubmitSeries) return
      const run = {}
      currentRun = run
      const shots = read().shots.map(awaitingTurn)
      // isShooting is set before the await and closes the way to a second run and to a new
      // storyboard.
      change({ isShooting: true, balanceError: null, uploadFailure: null, shots })
      // Read after the change, so the order holds the shots as just prepared. State objects are
      // replaced, not altered, so later edits leave this one as it is.
      const order = read()
      if (userId && order.seriesId) notePlannedShots(userId, order.seriesId, shots)
      const end = await submitSeriesShots({
        api: host().api,
        factory,
        memory,
        order,
        model,
        isWanted: () => currentRun === run,
        onAccepted: accept,
        // An answer that comes after the user has left goes to the factory now open, which checks
        // the key itself. Without one it is written straight into the stored draft, and the page
        // is told if it is still open.
        onLateAccepted(shot, requestKey, accepted) {
          const open = successor?.()
          if (open) return open.acceptShot(shot.uid, requestKey, accepted)
          if (userId && order.seriesId) {
            const draftKey = factoryDraftKey(userId)
            recordLateShotAcceptance(draftKey, order.seriesId, shot.uid, requestKey, accepted.task.id)
          }
          if (host().isPageOpen()) report(shot, accepted)
        },
      })
      // Who has left the factory is still told; who has signed out is not.
      const text = host().isSignedIn() && runEndText(end)
      if (text) host().say(text)
      // leave has already cleared these flags, and by now they may belong to a newer run.
      if (end.phase === 'left') return
      change({ isShooting: false, progress: null })
      if (end.phase === 'done' && end.added > 0) host().onBatchDone()
    },

    acceptShot(uid, requestKey, accepted) {
      // The key must match as well: a shot that has since taken another request, or was accepted
      // already, is left alone.
      const shot = read().shots.find(shot => shot.uid === uid && shot.request?.key === requestKey)
      if (shot) accept(shot, accepted)
    },

    leave() {
      // No run holds this new object, so isWanted turns false for the one under way.
      currentRun = {}
      // Not through the draft, which may be gone with its user.
      store.setState({ isShooting: false, progress: null, roleJobs: EMPTY_SLOT_JOBS })
    },
  }
}

/**
 * Both limits count. Five shots have room for a sixth, but not if one of them is already numbered
 * 999, as the next would be 1000.
 */
export const mayAddShot = (shots: readonly FactoryShot[]): boolean =>
  shots.length < MAX_SERIES_SHOTS && shots.every(({ shotIndex }) => shotIndex < MAX_SHOT_INDEX)

const newShot = (shotIndex: number, prompt = '', line = ''): FactoryShot => ({
  uid: newShotUid(),
  shotIndex,
  prompt,
  line,
  state: 'pending',
})

/**
 * Items are compared by identity and in order: equal models in new objects count as a change.
 */
const isSameList = <T>(one: readonly T[], other: readonly T[]): boolean =>
  one.length === other.length && one.every((item, index) => item === other[index])
