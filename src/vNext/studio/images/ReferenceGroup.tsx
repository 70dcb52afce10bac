import { ImageUp } from 'lucide-react'
import { useRef } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, SpotlightDot } from '../../shell/kit/ui'
import { ReferenceImageSlot } from '../shared/ReferenceImageSlot'
import { hasSlotJob } from '../shared/slotJobs'
import type { ReferenceSlot } from './imageFormState'
import type { ImageStudio } from './useImageStudio'

export const REFERENCE_PURPOSES = [
  { purpose: 'self', label: '参考图一' },
  { purpose: 'target', label: '参考图二' },
] as const satisfies readonly { purpose: ReferenceSlot; label: string }[]

interface ReferenceGroupProps {
  readonly studio: ImageStudio
  readonly onEditFile: (file: File) => void
}

/** Pictures that the result should resemble, and the way to change one's own photo. */
export function ReferenceGroup({ studio, onEditFile }: ReferenceGroupProps) {
  const { t } = useI18n()
  const input = useRef<HTMLInputElement>(null)
  if (!studio.refSupported) return null
  return (
    <div className="qc-studio-group">
      <header>
        <b>{t('参考图')}</b>
        <SpotlightDot feature="image-ref" />
        <Button
          small
          variant="ghost"
          className="qc-refimg-editown"
          disabled={studio.isGenerating}
          onClick={() => input.current?.click()}
        >
          <ImageUp size={15} className="qc-icon" />
          {t('改一张照片')}
        </Button>
        <input
          ref={input}
          type="file"
          accept="image/*"
          hidden
          aria-label={t('改一张照片')}
          onChange={event => {
            const [file] = event.target.files ?? []
            event.target.value = ''
            if (file) onEditFile(file)
          }}
        />
        <span className="qc-imgform-line">{t('选填 · 最多两张，人物、标志、服装都能锁定一致')}</span>
      </header>
      <div className="qc-imgform-refs">
        {REFERENCE_PURPOSES.map(({ purpose }) => (
          <ReferenceSlotOf key={purpose} studio={studio} purpose={purpose} />
        ))}
      </div>
    </div>
  )
}

export function ReferenceSlotOf({
  studio: { form, state, isGenerating },
  purpose,
}: {
  studio: ImageStudio
  purpose: ReferenceSlot
}) {
  const { t } = useI18n()
  const label = REFERENCE_PURPOSES.find(slot => slot.purpose === purpose)?.label ?? ''
  return (
    <ReferenceImageSlot
      label={t(label)}
      dataUrl={state.references[purpose]}
      busy={hasSlotJob(state.slotJobs, purpose)}
      disabled={isGenerating}
      onPick={file => void form.pickReference(purpose, file)}
      onRemove={() => form.removeReference(purpose)}
    />
  )
}
