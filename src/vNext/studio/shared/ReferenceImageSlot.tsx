import { ImagePlus, X } from 'lucide-react'
import { type ChangeEvent, useRef } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { IconButton, Spinner } from '../../shell/kit/ui'
import './referenceSlot.css'

interface ReferenceImageSlotProps {
  /** Shown as it is, and part of the names of its buttons. */
  readonly label: string
  readonly dataUrl?: string | null
  readonly disabled?: boolean
  /** A picked file is still being processed. */
  readonly busy?: boolean
  readonly onPick: (file: File) => void
  readonly onRemove: () => void
}

/** A place for one reference picture: pick, replace, remove. What becomes of the file is the caller's work. */
export function ReferenceImageSlot({
  label,
  dataUrl,
  disabled,
  busy = false,
  onPick,
  onRemove,
}: ReferenceImageSlotProps) {
  const { t } = useI18n()
  const input = useRef<HTMLInputElement>(null)
  const choose = () => input.current?.click()
  const onChange = (event: ChangeEvent<HTMLInputElement>) => {
    const [file] = event.target.files ?? []
    // Emptied, so that the same file can be chosen again.
    event.target.value = ''
    if (file) onPick(file)
  }
  return (
    <div className="qc-refslot">
      <input ref={input} type="file" accept="image/*" hidden aria-label={label} onChange={onChange} />
      {busy ? (
        <>
          <span className="qc-refslot-pic" role="status" aria-label={t('{label}正在处理中', { label })}>
            {dataUrl && <img src={dataUrl} alt="" />}
            <Spinner size={20} />
          </span>
          <small>{t('图片处理中…')}</small>
        </>
      ) : dataUrl ? (
        <>
          <button
            type="button"
            className="qc-refslot-pic"
            aria-label={t('更换{label}', { label })}
            title={t('更换{label}', { label })}
            disabled={disabled}
            onClick={choose}
          >
            <img src={dataUrl} alt="" />
          </button>
          <small>{label}</small>
          <IconButton
            small
            className="qc-refslot-remove"
            label={t('移除{label}', { label })}
            disabled={disabled}
            onClick={onRemove}
          >
            <X size={15} className="qc-icon" />
          </IconButton>
        </>
      ) : (
        <button type="button" className="qc-refslot-empty" disabled={disabled} onClick={choose}>
          <ImagePlus size={18} className="qc-icon" />
          {label}
        </button>
      )}
    </div>
  )
}
