import { createStore, type StoreApi } from 'zustand/vanilla'
import type {
  Model,
  VideoGenerationInput,
  VideoReference,
  VideoSample,
  VideoTask,
} from '../../../core/api/types'
import { cutText } from '../../../core/cutText'
import { toApiError } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { createSubmissionKey, type SubmissionKey } from '../../../shell/kit/data/submissionKey'
import { compressImageToDataUrl } from '../../../shell/kit/device/compressImage'
import { createOverwriteGuard } from '../../shared/createOverwriteGuard'
import { pickMediaModelId } from '../../shared/pickMediaModelId'
import { isImageOnlyVideoModel, VIDEO_RATIO_OPTIONS } from '../rules/videoFrame'
import { adoptVideoSeconds, videoSecondsRules } from '../rules/videoSeconds'
import { type SeriesSlot, seriesSlotOfTask } from '../tasks/seriesShots'
import {
  readReferenceDraft,
  readShotDraft,
  shotSubmissionKey,
  writeReferenceDraft,
  writeShotDraft,
} from './shotDraft'
import {
  EMPTY_WISH,
  fitWish,
  type ReferencePicture,
  type ShotWish,
  VIDEO_PROMPT_MAX_CHARS,
  videoRequest,
  wishOfTask,
} from './shotForm'

export interface ShotFormState extends ShotWish {
  readonly reference: ReferencePicture | null
  readonly isUploading: boolean
  readonly referenceError: string | null
  /** The place in a series that the video will take. */
  readonly slot: SeriesSlot | null
}

interface ShotFormOptions {
  readonly userId: string
  readonly upload: (dataUrl: string) => Promise<VideoReference>
  /** Shows a short message, already translated. */
  readonly say: (text: string) => void
  readonly compress?: typeof compressImageToDataUrl
}

/** The single video that is being thought out. Other parts of the studio fill it too. */
export interface ShotForm {
  readonly store: StoreApi<ShotFormState>
  readonly submission: SubmissionKey
  set(change: Partial<ShotWish & Pick<ShotFormState, 'slot'>>): void
  setModels(models: readonly Model[], preferredId: string | null): void
  /** A description from elsewhere begins a form of its own. */
  startWith(prompt: string): void
  pickReference(file: Blob): Promise<void>
  removeReference(): void
  /** Takes over what a failed task was made from; no when the user must tap again first. */
  reuseTask(task: VideoTask, knownTasks: readonly VideoTask[]): boolean
  trySample(sample: VideoSample): boolean
  request(): VideoGenerationInput
}

/** Enough for the slot that shows it. */
const PREVIEW_SIDE = 320

const NO_REFERENCE = { reference: null, isUploading: false, referenceError: null }

export function createShotForm({
  userId,
  upload,
  say,
  compress = compressImageToDataUrl,
}: ShotFormOptions): ShotForm {
  const store = createStore<ShotFormState>(() => ({
    ...readShotDraft(userId),
    ...NO_REFERENCE,
    reference: readReferenceDraft(userId),
  }))
  const read = store.getState
  const submission = createSubmissionKey(shotSubmissionKey(userId), 'vidgen')
  const mayReuse = createOverwriteGuard()
  const mayTry = createOverwriteGuard()
  let models: readonly Model[] = []
  let defaultId: string | null = null
  /** The upload that the user waits for. */
  let uploadRun = {}

  store.subscribe((now, before) => {
    writeShotDraft(userId, now)
    if (now.reference !== before.reference) writeReferenceDraft(userId, now.reference)
  })

  const modelOf = (id: string | null) => models.find(model => model.id === id)

  function change(next: Partial<ShotFormState>) {
    const state = { ...read(), ...next }
    const model = modelOf(state.modelId)
    // A restored form waits for the models: without them nothing can be said against it.
    store.setState(model ? fitWish(state, model.capabilities) : state)
  }

  function dropReference() {
    uploadRun = {}
    change(NO_REFERENCE)
  }

  function mayReplace(guard: typeof mayReuse, itemId: string, prompt: string): boolean {
    const may = guard(itemId, read().prompt, prompt)
    if (!may) say(translate('这会替换掉你正在写的描述，5 秒内再点一次确认'))
    return may
  }

  return {
    store,
    submission,
    set: change,
    removeReference: dropReference,
    request: () => videoRequest(read(), read().reference, read().slot),

    setModels(list, preferredId) {
      models = list
      defaultId = preferredId
      if (list.length === 0) return
      const { modelId } = read()
      change({ modelId: modelOf(modelId) ? modelId : pickMediaModelId(list, preferredId) })
    },

    startWith(prompt) {
      dropReference()
      change({ ...EMPTY_WISH, slot: null, prompt, modelId: pickMediaModelId(models, defaultId) })
    },

    async pickReference(file) {
      const run = {}
      uploadRun = run
      change({ isUploading: true, referenceError: null })
      try {
        const preview = await compress(file, PREVIEW_SIDE)
        const { id } = await upload(await compress(file))
        if (run !== uploadRun) return
        change({ ...NO_REFERENCE, reference: { id, preview } })
      } catch (failure) {
        if (run !== uploadRun) return
        const { code, message } = toApiError(failure)
        const referenceError = message || translate('这张图片没能上传成功，请换一张再试')
        change({ isUploading: false, ...(code !== 'ABORTED' && { referenceError }) })
      }
    },

    reuseTask(task, knownTasks) {
      if (!mayReplace(mayReuse, task.id, task.prompt)) return false
      const known = modelOf(task.modelId)
      const model = known ?? modelOf(read().modelId)
      const needsImage = !task.fromImage && isImageOnlyVideoModel(model?.capabilities ?? [])
      if (task.fromImage || needsImage) dropReference()
      change({
        ...wishOfTask(task),
        modelId: known?.id ?? read().modelId,
        slot: seriesSlotOfTask(task, knownTasks),
      })
      if (task.fromImage) say(translate('已切回图生视频，参考图需要重新选一张'))
      else if (needsImage) say(translate('该档为图生视频专享，请先上传参考图'))
      return true
    },

    trySample(sample) {
      const prompt = cutText(sample.prompt, VIDEO_PROMPT_MAX_CHARS)
      if (!mayReplace(mayTry, sample.id, prompt)) return false
      const known = modelOf(sample.modelId)
      const capabilities = (known ?? modelOf(read().modelId))?.capabilities ?? []
      const isKnownRatio = VIDEO_RATIO_OPTIONS.some(({ value }) => value === sample.ratio)
      change({
        modelId: known?.id ?? read().modelId,
        prompt,
        seconds: adoptVideoSeconds(sample.durationSeconds, videoSecondsRules(capabilities)),
        generateAudio: sample.generateAudio,
        ratio: isKnownRatio ? sample.ratio : null,
        fromImage: false,
      })
      const notes = [
        sample.mode === 'video_ref' && '参考视频续接暂未开放，先按文生视频玩这条描述',
        sample.modelId && !known && '样片档位暂未上架，保留当前档位',
        isImageOnlyVideoModel(capabilities) && !read().reference && '该档为图生视频专享，请先上传参考图',
      ].filter(note => typeof note === 'string')
      if (notes.length > 0) say(notes.map(note => translate(note)).join('；'))
      return true
    },
  }
}
