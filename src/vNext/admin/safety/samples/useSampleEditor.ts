import { useState } from 'react'
import type { AdminVideoSample, VideoSampleInput, VideoSampleMedium } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { useToast } from '../../../shell/kit/ui'
import { type SampleForm, sampleFault, sampleForm, sampleInput } from './sampleForm'
import { readSampleMedium } from './sampleMedia'

export interface SampleEditorOptions {
  /** Null for a new sample. */
  readonly sample: AdminVideoSample | null
  readonly onSaved: (saved: AdminVideoSample) => void
  /** A medium was uploaded; the editor stays open. */
  readonly onUploaded: (changed: AdminVideoSample) => void
  /** No answer came: the sample may have been saved all the same. */
  readonly onUnanswered: () => void
}

interface Upload {
  readonly sampleId: string
  readonly kind: VideoSampleMedium
  /** A text key: what is said once it is there. */
  readonly uploaded: string
  readonly file: File
}

export function useSampleEditor({ sample, onSaved, onUploaded, onUnanswered }: SampleEditorOptions) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  /** The sample with the media that it has by now. */
  const [record, setRecord] = useState(sample)
  const [initial] = useState(() => sampleForm(sample))
  const [form, setForm] = useState(initial)
  const [fault, setFault] = useState<string | null>(null)

  const save = useAction({
    send: (input: VideoSampleInput, key) =>
      sample ? admin.updateVideoSample(sample.id, input) : admin.createVideoSample(input, key),
    onDone: saved => {
      toast(t(sample ? '样品已保存' : '已创建（先隐藏陈列）：点击该行「编辑」继续上传成片与封面'))
      onSaved(saved)
    },
    onUnanswered,
    key: { name: 'video-sample-create', life: 'unchanged' },
    inline: true,
  })
  const upload = useAction({
    send: async ({ sampleId, kind, file }: Upload) =>
      admin.uploadVideoSampleMedia(sampleId, kind, await readSampleMedium(kind, file)),
    onDone: (changed, { uploaded }) => {
      toast(t(uploaded))
      setRecord(changed)
      onUploaded(changed)
    },
    onUnanswered,
    targetOf: ({ kind }) => kind,
    inline: true,
  })
  const clearErrors = () => {
    setFault(null)
    save.clearError()
    upload.clearError()
  }

  return {
    record,
    form,
    edit: (change: Partial<SampleForm>) => {
      setForm(form => ({ ...form, ...change }))
      clearErrors()
    },
    /** Changes nothing that is sent: what was said about it still holds. */
    trim: (name: 'title' | 'prompt' | 'modelDisplayName') =>
      setForm(form => ({ ...form, [name]: form[name].trim() })),
    isChanged: JSON.stringify(form) !== JSON.stringify(initial),
    error: fault ? t(fault) : (save.error ?? upload.error)?.message,
    isSaving: save.busy,
    isLocked: save.busy || upload.busy,
    uploadingKind: upload.busyTarget,
    save: () => {
      clearErrors()
      const found = sampleFault(form)
      setFault(found)
      if (!found) save.run(sampleInput(form))
    },
    upload: (work: Upload) => {
      clearErrors()
      upload.run(work)
    },
  }
}

export type SampleEditor = ReturnType<typeof useSampleEditor>
