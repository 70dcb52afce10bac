/*
 * Joins two kinds of work behind one sample editor: saving the typed fields and uploading single
 * media files. Fields go through useCheckedEditor, which is told how to read, find, check and send
 * a sample; files go through an action of their own and are sent at once, without waiting for a
 * save. Both share one error place and one lock, so starting either clears the other's error.
 */
import type { AdminVideoSample, VideoSampleMedium } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { onlyReading } from '../../../shell/kit/data/doubt'
import { changedFields, changedNames } from '../../../shell/kit/data/mergeChanges'
import { useAction } from '../../../shell/kit/data/useAction'
import { useToast } from '../../../shell/kit/ui'
import { useCheckedEditor } from '../../shared/useCheckedEditor'
import { checkSample, SAMPLE_FIELDS, sampleForm, sampleInput } from './sampleForm'
import { readSampleMedium } from './sampleMedia'

/** In idempotency keys and drafts. */
export const SAMPLE_EDITOR = 'video-sample-create'

export interface SampleEditorOptions {
  /** As the page knows it, with the media that it has by now; null for a new sample. */
  readonly sample: AdminVideoSample | null
  readonly onSaved: (saved: AdminVideoSample) => void
  /** A medium was uploaded; the editor stays open. */
  readonly onUploaded: (changed: AdminVideoSample) => void
}

interface Upload {
  /**
   * Taken along with the file, so the upload does not depend on which sample the editor holds
   * later.
   */
  readonly sampleId: string
  readonly kind: VideoSampleMedium
  /** A text key: what is said once it is there. */
  readonly uploaded: string
  readonly file: File
}

export function useSampleEditor({ sample, onSaved, onUploaded }: SampleEditorOptions) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()

  const editor = useCheckedEditor({
    name: SAMPLE_EDITOR,
    stored: sample,
    idOf: ({ id }) => id,
    formOf: sampleForm,
    fields: SAMPLE_FIELDS,
    // Looks the sample up in the whole list; undefined means that it is no longer there.
    read: async ({ id }) => (await admin.videoSamples()).find(sample => sample.id === id),
    // Recognises a sample made from this form: still hidden, with no field that differs. One that
    // was published or edited since does not match.
    findMade: async form =>
      (await admin.videoSamples()).find(
        made => made.status === 'hidden' && changedNames(SAMPLE_FIELDS, sampleForm(made), form).length === 0,
      ),
    check: checkSample,
    send: async (input, { now, isSaved, keyFor }) => {
      // Without a stored sample this creates one, under a key got for exactly this input.
      if (!now) return admin.createVideoSample(input, keyFor(input))
      if (isSaved) return now
      // Both sides have the shape of sampleInput, so trimmed text and numbers are compared like
      // with like. If only the title differs, only the title is sent.
      return admin.updateVideoSample(now.id, changedFields(sampleInput(sampleForm(now)), input))
    },
    onSaved: saved => {
      toast(t(sample ? '样品已保存' : '已创建（先隐藏陈列）：点击该行「编辑」继续上传成片与封面'))
      onSaved(saved)
    },
  })
  const upload = useAction({
    // The file is checked and read before the request: a wrong type or size throws here and
    // nothing is uploaded.
    send: async ({ sampleId, kind, file }: Upload) =>
      admin.uploadVideoSampleMedia(sampleId, kind, await onlyReading(readSampleMedium(kind, file))),
    onDone: (changed, { uploaded }) => {
      toast(t(uploaded))
      onUploaded(changed)
    },
    // Names the slot at work, which comes back as uploadingKind.
    targetOf: ({ kind }) => kind,
    isRepeatable: true,
    inline: true,
  })

  return {
    ...editor,
    // Typing also takes away an upload's error, which would otherwise stay beside a form that has
    // moved on.
    change: (patch: Parameters<typeof editor.change>[0]) => {
      editor.change(patch)
      upload.clearError()
    },
    error: editor.error ?? upload.error,
    isLocked: editor.busy || upload.busy,
    uploadingKind: upload.busyTarget,
    save: () => {
      upload.clearError()
      editor.save()
    },
    // The editor's error is shown in preference to the upload's, so an old one left here would
    // hide what this upload has to say.
    upload: (work: Upload) => {
      editor.clearError()
      upload.run(work)
    },
  }
}

export type SampleEditor = ReturnType<typeof useSampleEditor>
