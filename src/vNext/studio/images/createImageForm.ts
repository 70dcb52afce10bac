import { createStore, type StoreApi } from 'zustand/vanilla'
import type { Model } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import { loadImageFromUrl } from '../../core/storage/maskEdit'
import { compressImageToDataUrl } from '../../shell/kit/device/compressImage'
import { dismissFeatureSpotlight } from '../../shell/kit/guides/marks'
import { pickMediaModelId } from '../shared/pickMediaModelId'
import {
  EMPTY_SLOT_JOBS,
  hasAnySlotJob,
  isSlotJobCurrent,
  withoutSlotJob,
  withoutSlotJobIfCurrent,
  withSlotJob,
} from '../shared/slotJobs'
import {
  type EditMask,
  type ImageFormState,
  keepFormDraft,
  NO_REFERENCES,
  openingState,
  type ReferenceSlot,
} from './imageFormState'
import { holdsNothingNew } from './imageOrder'
import { type Measures, nearestImageSize } from './imageSizes'

interface ImageFormOptions {
  readonly userId: string
  /** Shows a short message, already translated. */
  readonly say: (text: string) => void
  readonly compress?: (file: Blob) => Promise<string>
  readonly measure?: (url: string) => Promise<Measures | null>
}

/** What the image studio is going to generate. Its values change at once, between two renders too. */
export interface ImageForm {
  readonly store: StoreApi<ImageFormState>
  set(change: Partial<Pick<ImageFormState, 'prompt' | 'size' | 'count' | 'modelId'>>): void
  setModels(models: readonly Model[], preferredId: string | null): void
  refSupported(): boolean
  pickReference(slot: ReferenceSlot, file: Blob): Promise<void>
  removeReference(slot: ReferenceSlot): void
  /** Answers whether the picture is there to be edited; no also when something else was begun meanwhile. */
  startEdit(file: Blob): Promise<boolean>
  startEditFromUrl(url: string): Promise<boolean>
  setMask(mask: EditMask | null): void
  exitEdit(): void
  /** What was ordered with this content is there: the form is free for the next, unless that was begun already. */
  finish(content: string): void
}

export function createImageForm({
  userId,
  say,
  compress = compressImageToDataUrl,
  measure = measureImage,
}: ImageFormOptions): ImageForm {
  const store = createStore<ImageFormState>(() => openingState(userId))
  const { getState: read, setState: change } = store
  let models: readonly Model[] = []
  let lastJob = 0
  /** Tells whether a preparation is still the one that the user waits for. */
  let editRun = {}
  /**
   * An edit takes the form over; what was being written comes back after it. Of a restored edit that is nothing:
   * its instruction describes no picture, and left in the form it would buy an unrelated one.
   */
  let beforeEdit: Pick<ImageFormState, 'prompt' | 'size'> | null = read().edit && {
    prompt: '',
    size: read().size,
  }

  store.subscribe((now, before) => keepFormDraft(userId, now, before))

  const chosenModel = () => models.find(({ id }) => id === read().modelId)

  /** Only a known model can lack something: before the list is there, restored pictures must stay. */
  function dropWhatModelLacks() {
    const model = chosenModel()
    if (!model || model.imageRefSupported) return
    const { edit, references, slotJobs } = read()
    if (edit) {
      exitEdit()
      say(translate('当前模型不支持改图，已退出改图模式'))
    }
    if (references.self !== null || references.target !== null || hasAnySlotJob(slotJobs)) {
      change({ references: NO_REFERENCES, slotJobs: EMPTY_SLOT_JOBS })
      say(translate('当前模型不支持参考图，已清空所选参考图'))
    }
  }

  function set(values: Partial<ImageFormState>) {
    change(values)
    if (values.modelId !== undefined) dropWhatModelLacks()
  }

  function exitEdit() {
    editRun = {}
    change({ edit: null, ...beforeEdit })
    beforeEdit = null
  }

  async function measureBase(base: string, run: object): Promise<Measures | null> {
    const measures = await measure(base)
    const { edit } = read()
    if (run !== editRun || edit?.base !== base) return null
    change({ edit: { ...edit, measures } })
    return measures
  }

  async function startEdit(file: Blob): Promise<boolean> {
    if (!chosenModel()?.imageRefSupported) {
      const able = models.find(({ imageRefSupported }) => imageRefSupported)
      if (!able) {
        say(translate('当前没有支持改图的模型'))
        return false
      }
      change({ modelId: able.id })
      say(translate('已切到支持改图的模型：{name}', { name: able.displayName }))
    }
    const run = {}
    editRun = run
    const jobBefore = lastJob
    change({ edit: { base: null, measures: null, mask: null } })
    try {
      const base = await compress(file)
      if (run !== editRun) return false
      const { prompt, size } = read()
      beforeEdit ??= { prompt, size }
      change({
        edit: { base, measures: null, mask: null },
        prompt: '',
        // Not before: a file that is no picture must cost none. One picked meanwhile is for this edit.
        ...(lastJob === jobBefore && { references: NO_REFERENCES, slotJobs: EMPTY_SLOT_JOBS }),
      })
      const measures = await measureBase(base, run)
      if (run !== editRun) return false
      if (measures) change({ size: nearestImageSize(measures) })
      return true
    } catch (error) {
      if (run !== editRun) return false
      exitEdit()
      say(messageOf(error))
      return false
    }
  }

  async function startEditFromUrl(url: string): Promise<boolean> {
    try {
      const blob = await (await fetch(url)).blob()
      // Some servers name no type, or one for any file. Whether it is a picture shows when it is drawn.
      const isNamed = blob.type.startsWith('image/')
      return await startEdit(isNamed ? blob : new Blob([blob], { type: 'image/jpeg' }))
    } catch {
      say(translate('图片处理失败，请重试'))
      return false
    }
  }

  async function pickReference(slot: ReferenceSlot, file: Blob) {
    dismissFeatureSpotlight('image-ref', userId)
    lastJob += 1
    const job = lastJob
    change({ slotJobs: withSlotJob(read().slotJobs, slot, job) })
    const isCurrent = () => isSlotJobCurrent(read().slotJobs, slot, job)
    try {
      const dataUrl = await compress(file)
      if (isCurrent()) change({ references: { ...read().references, [slot]: dataUrl } })
    } catch (error) {
      if (isCurrent()) say(messageOf(error))
    }
    change({ slotJobs: withoutSlotJobIfCurrent(read().slotJobs, slot, job) })
  }

  const { base } = read().edit ?? {}
  if (base) void measureBase(base, editRun)

  return {
    store,
    set,
    setModels(known, preferredId) {
      models = known
      const isKnown = known.some(({ id }) => id === read().modelId)
      if (known.length > 0 && !isKnown) change({ modelId: pickMediaModelId(known, preferredId) })
      dropWhatModelLacks()
    },
    refSupported: () => chosenModel()?.imageRefSupported === true,
    pickReference,
    removeReference(slot) {
      const { references, slotJobs } = read()
      change({ references: { ...references, [slot]: null }, slotJobs: withoutSlotJob(slotJobs, slot) })
    },
    startEdit,
    startEditFromUrl,
    setMask(mask) {
      const { edit } = read()
      if (edit) change({ edit: { ...edit, mask } })
    },
    exitEdit,
    finish(content) {
      if (!holdsNothingNew(read(), content)) return
      change({ prompt: '', references: NO_REFERENCES })
      if (read().edit) exitEdit()
    },
  }
}

export async function measureImage(url: string): Promise<Measures | null> {
  try {
    const { naturalWidth: width, naturalHeight: height } = await loadImageFromUrl(url)
    return { width, height }
  } catch {
    return null
  }
}

const messageOf = (error: unknown): string =>
  error instanceof Error ? error.message : translate('图片处理失败，请重试')
