import { ImagePlus } from 'lucide-react'
import { useRef } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { onlyReading } from '../../shell/kit/data/doubt'
import { useAction } from '../../shell/kit/data/useAction'
import { compressImageToDataUrl } from '../../shell/kit/device/compressImage'
import { BusyButton, Button } from '../../shell/kit/ui'
import './coverChoice.css'
import { FilePicker } from './FilePicker'

interface CoverChoiceProps {
  /** A data address. */
  readonly cover: string | null
  readonly onChange: (cover: string | null) => void
}

export function CoverChoice({ cover, onChange }: CoverChoiceProps) {
  const { t } = useI18n()
  const input = useRef<HTMLInputElement>(null)
  const pick = useAction({
    send: (file: File) => onlyReading(compressImageToDataUrl(file)),
    onDone: onChange,
  })
  return (
    <div className="own-cover">
      <span>{cover ? <img src={cover} alt="" /> : <ImagePlus size={20} className="qc-icon" />}</span>
      <div>
        <BusyButton small busy={pick.busy} onClick={() => input.current?.click()}>
          {t(cover ? '换一张' : '选封面图（可选）')}
        </BusyButton>
        {cover && (
          <Button small variant="text" onClick={() => onChange(null)}>
            {t('不要了')}
          </Button>
        )}
        <p className="qc-hint">{t('不传就用题材封面；图会先过机审')}</p>
      </div>
      <FilePicker input={input} label={t('选封面图（可选）')} accept="image/*" onPick={pick.run} />
    </div>
  )
}
