import { createStore, type StoreApi } from 'zustand/vanilla'
import { setCreationHabit } from '../../chat/creationHabit'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { GalleryImage, ImageGeneration } from '../../core/api/types'
import { API_ERROR_CODES, type ApiError, createApiError, toApiError, writeFailure } from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { serverNow } from '../../core/serverClock'
import { forgetImageDelivery, registerImageDelivery } from '../../core/storage/deliveries'
import {
  listGenerationTasks,
  notifyGenerationTask,
  registerGenerationTask,
  removeGenerationTask,
  requestNotificationPermission,
} from '../../shell/kit/inbox'
import { onePerUser } from '../shared/onePerUser'
import { isDefiniteFailure, isOutcomeUnknownCode } from '../shared/outcomes'
import {
  claimImages,
  disownImages,
  imagesDoneNotice,
  imagesOfTask,
  isImageTaskFinished,
  noteDoubt,
  settleImageTask,
} from '../works/finishedImages'
import type { MaskEdit } from '../works/maskedComposite'
import { saveGeneratedImageToLibrary } from '../works/saveGeneratedImage'
import { clearSentImageDraft } from './imageDraft'
import type { ImageOrder } from './imageOrder'
import { createSentOrders } from './sentOrders'

const REQUEST_TIMEOUT_MS = 150_000
/** The answer comes right behind the pictures, unless its connection is dead. */
const ANSWER_DELAY_MS = 5000

export type ImageRun =
  | { readonly phase: 'idle' }
  | { readonly phase: 'running'; readonly order: ImageOrder; readonly startedAt: number }
  /** The user went on to other things; the backend goes on drawing. */
  | { readonly phase: 'left' }
  /** No answer, or none that says how it ended: pictures may still come. */
  | { readonly phase: 'unconfirmed'; readonly error: ApiError }
  /** Refused, and not charged. */
  | { readonly phase: 'refused'; readonly error: ApiError }
  | { readonly phase: 'poor'; readonly error: ApiError }

/** The open page, for as long as it is open. */
export interface ImageDeskPage {
  readonly save: (images: readonly GalleryImage[], edit: MaskEdit | null) => Promise<boolean>
  readonly onStart: () => void
  readonly onDone: (result: ImageGeneration, order: ImageOrder) => void
  /** The pictures came without their answer; `content` is what the form held when they were ordered. */
  readonly onFound: (images: readonly GalleryImage[], content: string) => void
}

/** One user's running generation. It outlives the page: whoever comes back finds it as it is. */
export interface ImageDesk {
  readonly store: StoreApi<ImageRun>
  /** `known`: the pictures that were there before; null when the page could not load them. */
  start(order: ImageOrder, known: readonly GalleryImage[] | null): Promise<void>
  /** Stops waiting for the answer; the pictures come through the relay box. */
  leave(): void
  /** Of the last order whose outcome this tab does not know yet. */
  lastOrderKey(): string | null
  /** Whether the pictures of the last order came home without its answer. */
  isFound(): boolean
  /** Ends it then. `listed`: what the relay box holds now. */
  look(listed: readonly GalleryImage[]): void
  /** Whether asking for this would only ask what became of the last order. */
  isSent(order: ImageOrder): boolean
  /** Answers the way to close it again. */
  open(page: ImageDeskPage): () => void
}

export const imageDeskOf = onePerUser(createImageDesk)

function createImageDesk(api: QichuanApi, userId: string): ImageDesk {
  const store = createStore<ImageRun>(() => ({ phase: 'idle' }))
  const change = (run: ImageRun) => store.setState(run, true)
  const sent = createSentOrders(userId)
  let page: ImageDeskPage | null = null
  let latest: AbortController | null = null

  async function start(order: ImageOrder, knownImages: readonly GalleryImage[] | null) {
    if (store.getState().phase === 'running') return
    const request = new AbortController()
    latest = request
    const isLatest = () => latest === request
    change({ phase: 'running', order, startedAt: Date.now() })

    const key = await sent.keyFor(order)
    const known = taskOf(userId, key)
    const { edit } = order
    const { prompt, n: count = 1 } = order.body
    // Both are noted before anything is sent, so that the pictures find their way whatever happens next.
    await registerImageDelivery(userId, key, { edit, count, prompt })
    if (!page || !isLatest()) {
      if (!known) void forgetImageDelivery(userId, key)
      if (isLatest()) change({ phase: 'idle' })
      return
    }
    // A repeated request may take as long again, and be answered with pictures made after its first attempt.
    if (known) removeGenerationTask(userId, key)
    registerGenerationTask(userId, 'image', key, known?.submittedAt ?? newestOf(knownImages))
    noteDoubt(userId, key, false)
    if (!known && knownImages) disownImages(userId, knownImages)
    requestNotificationPermission()
    page.onStart()

    const timer = setTimeout(() => request.abort(), REQUEST_TIMEOUT_MS)
    try {
      const result = await api.images.generate(order.body, key, request.signal)
      claimImages(userId, key, result.items)
      if (isLatest()) finish(result, order, key)
    } catch (failure) {
      fail(toApiError(failure, request.signal), key, { isLatest: isLatest(), isRepeat: known !== undefined })
    } finally {
      clearTimeout(timer)
    }
  }

  function finish(result: ImageGeneration, order: ImageOrder, key: string) {
    // Without its task it has been announced already, by who found the pictures first.
    if (taskOf(userId, key)) void notifyGenerationTask(imagesDoneNotice(userId, order.body.prompt))
    setCreationHabit(userId, 'image')
    void saveAll(result.items, order.edit).then(isSaved => {
      if (isSaved) settleImageTask(userId, key)
    })
    sent.drop()
    clearSentImageDraft(userId, order.typedPrompt)
    change({ phase: 'idle' })
    page?.onDone(result, order)
  }

  async function saveAll(images: readonly GalleryImage[], edit: MaskEdit | null): Promise<boolean> {
    if (page) return page.save(images, edit)
    let isSaved = true
    for (const image of images) {
      const result = await saveGeneratedImageToLibrary(userId, api, image, edit).catch(() => null)
      isSaved &&= result?.saved === true
    }
    return isSaved
  }

  function fail(
    error: ApiError,
    key: string,
    { isLatest, isRepeat }: { isLatest: boolean; isRepeat: boolean },
  ) {
    if (isOutcomeUnknownCode(error.code)) sent.close()
    const isDefinite = isDefiniteFailure(error, isRepeat)
    if (isDefinite) {
      settleImageTask(userId, key)
      sent.end(key)
    }
    if (!isLatest || store.getState().phase !== 'running') return
    if (error.code === API_ERROR_CODES.INSUFFICIENT_BALANCE) return change({ phase: 'poor', error })
    // Its sign-in had run out: whoever comes back has signed in again.
    if (!page && error.status === 401) return change({ phase: 'idle' })
    if (isDefinite) return change({ phase: 'refused', error })
    noteDoubt(userId, key, true)
    sent.lose(key)
    const message = translate('等了 150 秒还没有结果，已转入后台继续')
    const isOverdue = error.code === 'ABORTED'
    change({
      phase: 'unconfirmed',
      error: isOverdue ? createApiError({ ...error, message }) : writeFailure(error, true),
    })
  }

  function isFound(): boolean {
    const order = sent.latest()
    return order !== null && isImageTaskFinished(userId, order.key)
  }

  function look(listed: readonly GalleryImage[]) {
    const order = sent.latest()
    if (!order || !isFound()) return
    const request = latest
    const end = () => {
      // Its answer has come after all, or the next order is on its way.
      if (latest !== request || sent.latest()?.key !== order.key) return
      sent.drop()
      change({ phase: 'idle' })
      request?.abort()
      page?.onFound(imagesOfTask(userId, order.key, listed), order.content)
    }
    if (store.getState().phase === 'running') setTimeout(end, ANSWER_DELAY_MS)
    else end()
  }

  return {
    store,
    start,
    leave() {
      if (store.getState().phase !== 'running') return
      change({ phase: 'left' })
      latest?.abort()
    },
    lastOrderKey: () => sent.latest()?.key ?? null,
    isFound,
    look,
    isSent: sent.isLatest,
    open(opened) {
      page = opened
      return () => {
        if (page !== opened) return
        page = null
        sent.rest()
        // Whatever has ended was seen by then; what still runs shows again.
        if (store.getState().phase !== 'running') change({ phase: 'idle' })
      }
    },
  }
}

/** On the clock of the backend. */
const newestOf = (images: readonly GalleryImage[] | null): number =>
  images ? Math.max(0, ...images.map(({ createdAt }) => Date.parse(createdAt))) : serverNow()

const taskOf = (userId: string, key: string) => listGenerationTasks(userId).find(({ id }) => id === key)
