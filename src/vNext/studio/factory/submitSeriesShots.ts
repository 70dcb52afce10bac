import type { QichuanApi } from '../../core/api/QichuanApi'
import type { Model, VideoGenerationInput, VideoTask, Wallet } from '../../core/api/types'
import { API_ERROR_CODES, type ApiError, toApiError, writeFailure } from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { makeIdempotencyKey } from '../../core/idempotency'
import { readAgainInDoubt } from '../../shell/kit/data/doubt'
import type { FactoryShot, FactoryState, UploadFailure } from './factoryState'
import type { FactoryStore } from './factoryStore'
import { shotBody } from './seriesPlan'
import type { ShotRequest } from './storyboardDraft'

/** What an open factory knows of its shots beyond the draft, by their uid. */
export interface ShotMemory {
  /** The role picture, as it was uploaded for each shot. */
  readonly references: Map<string, string>
  /** The last request of each shot: asking again in the same words keeps the key. */
  readonly requests: Map<string, ShotRequest>
}

export interface ShotAccepted {
  readonly task: VideoTask
  readonly wallet: Wallet
}

interface SeriesRun {
  readonly api: Pick<QichuanApi['videos'], 'generate' | 'uploadReferenceImage'>
  readonly factory: FactoryStore
  readonly memory: ShotMemory
  /** The shots and their settings as they stood when the run began. */
  readonly order: FactoryState
  readonly model: Model
  /** No once the factory has been left: the run then ends after the request that is on its way. */
  readonly isWanted: () => boolean
  readonly onAccepted: (shot: FactoryShot, accepted: ShotAccepted) => void
  /** A shot was accepted, but the factory had been left before. */
  readonly onLateAccepted: (shot: FactoryShot, requestKey: string, accepted: ShotAccepted) => void
}

export type SeriesRunEnd =
  /**
   * `accepted`, of `total` shots, stand now; `added` of them are new. "left": nobody is at the factory any more, and
   * what had not gone out by then stays here.
   */
  | {
      readonly phase: 'done' | 'left'
      readonly accepted: number
      readonly added: number
      readonly total: number
      readonly isStopped: boolean
    }
  /** The tab cannot keep the request of a shot, which was therefore not sent. */
  | { readonly phase: 'unsaved' }
  /** The role picture could not be uploaded; nothing was sent. */
  | { readonly phase: 'roleless' }

type ShotOutcome = 'accepted' | 'refused' | 'stop' | 'unsaved'

/**
 * Sends every shot that has not been accepted, one after the other. A request is kept in the draft before it
 * goes out, and stays there until the backend has clearly said yes or no: sent again under its key, it can be
 * carried out and charged but once.
 */
export async function submitSeriesShots(run: SeriesRun): Promise<SeriesRunEnd> {
  const { factory, isWanted } = run
  const { shots } = run.order
  const references = await preuploadRoleImage(run)
  if ('reason' in references) {
    factory.change({ uploadFailure: references, shots: factory.read().shots.map(skipped) })
    return { phase: 'roleless' }
  }

  const alreadyAccepted = shots.filter(({ state }) => state === 'accepted').length
  let added = 0
  let isStopped = false
  for (const [position, shot] of shots.entries()) {
    if (!isWanted()) break
    if (shot.state === 'accepted') continue
    if (isStopped) {
      factory.changeShot(shot.uid, skipped(shot))
      continue
    }
    const outcome = await submitShot(run, shot, position + 1, references.get(shot.uid) ?? null)
    if (outcome === 'unsaved') return { phase: outcome }
    if (outcome === 'accepted') added += 1
    isStopped = outcome === 'stop'
  }
  return {
    phase: isWanted() ? 'done' : 'left',
    accepted: alreadyAccepted + added,
    added,
    total: shots.length,
    isStopped,
  }
}

const skipped = (shot: FactoryShot): FactoryShot =>
  shot.state === 'accepted' ? shot : { ...shot, state: 'skipped' }

/** Until its turn comes a shot counts as not sent, so that it says so even where the run is left in a hurry. */
export const awaitingTurn = (shot: FactoryShot): FactoryShot =>
  shot.state === 'submitting' ? shot : skipped(shot)

/** Uploads the role picture for every shot that needs it: each takes one of its own. */
async function preuploadRoleImage({
  api,
  factory,
  memory: { references },
  order: { shots, roleDataUrl, skipRoleRef },
  isWanted,
}: SeriesRun): Promise<ReadonlyMap<string, string> | UploadFailure> {
  if (roleDataUrl === null || skipRoleRef) return new Map()
  for (const [position, { uid, state, request }] of shots.entries()) {
    // A request that stands already names its picture.
    if (state === 'accepted' || request || references.has(uid)) continue
    const shotNo = position + 1
    factory.change({ progress: { step: 'upload', shotNo } })
    try {
      const { id } = await api.uploadReferenceImage(roleDataUrl)
      if (!isWanted()) break
      references.set(uid, id)
    } catch (failure) {
      if (!isWanted()) break
      return { shotNo, reason: toApiError(failure).message }
    }
  }
  return references
}

async function submitShot(
  run: SeriesRun,
  shot: FactoryShot,
  shotNo: number,
  referenceId: string | null,
): Promise<ShotOutcome> {
  const { api, factory, isWanted, onAccepted, onLateAccepted } = run
  const { uid } = shot
  if (shot.prompt.trim() === '') {
    factory.changeShot(uid, { state: 'blocked', error: translate('这一镜还没写画面描述') })
    return 'refused'
  }
  const request = shot.request ?? requestFor(run, shot, referenceId)
  if (!factory.changeShot(uid, { state: 'submitting', error: undefined, request })) {
    // Nothing was sent: the shot is what it was.
    factory.changeShot(uid, { state: shot.state, error: shot.error, request: shot.request })
    return 'unsaved'
  }

  factory.change({ progress: { step: 'submit', shotNo } })
  // Our own text, or one that was examined when the draft was read.
  const body: VideoGenerationInput = JSON.parse(request.payload)
  for (const isLastAttempt of [false, true]) {
    try {
      const accepted = await api.generate(body, request.key)
      if (isWanted()) onAccepted(shot, accepted)
      else onLateAccepted(shot, request.key, accepted)
      return 'accepted'
    } catch (failure) {
      if (!isWanted()) return 'stop'
      const error = writeFailure(toApiError(failure), true)
      const { message } = error
      if (error.code === API_ERROR_CODES.INSUFFICIENT_BALANCE) {
        factory.changeShot(uid, { state: 'skipped', request: undefined })
        factory.change({ balanceError: message })
        return 'stop'
      }
      if (isRefusal(error)) {
        factory.changeShot(uid, { state: 'blocked', error: message, request: undefined })
        return 'refused'
      }
      if (!isLastAttempt) continue
      factory.changeShot(uid, { error: message })
      readAgainInDoubt()
    }
  }
  return 'stop'
}

/** Any other failure may come after the backend has taken the order. */
const isRefusal = ({ status = 0 }: ApiError): boolean => [400, 403, 404, 422].includes(status)

function requestFor(
  { order, model, memory: { requests } }: SeriesRun,
  shot: FactoryShot,
  referenceId: string | null,
): ShotRequest {
  const payload = JSON.stringify(shotBody(order, model, shot, referenceId))
  const known = requests.get(shot.uid)
  const request = known?.payload === payload ? known : { key: makeIdempotencyKey('vidgen'), payload }
  requests.set(shot.uid, request)
  return request
}

/** What the user is told; null where the page says it already. */
export function runEndText(end: SeriesRunEnd): string | null {
  if (end.phase === 'unsaved') {
    return translate('无法保存连拍进度，请允许本机存储后重试；尚未提交下一镜')
  }
  if (end.phase === 'roleless') return null
  const { phase, accepted: done, total, isStopped } = end
  if (done === total) return translate('连拍已全部提交，可在任务页跟进')
  if (done > 0 || phase === 'left') {
    return translate('已提交 {done}/{total} 镜；其余镜头尚未提交，请查看标记后续拍', { done, total })
  }
  return isStopped ? null : translate('本组没有可提交的镜头')
}
