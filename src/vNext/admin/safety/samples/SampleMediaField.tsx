import { useRef } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BusyButton, Chip } from '../../../shell/kit/ui'
import { QuietLabel } from '../../shared/QuietLabel'

interface SampleMediaFieldProps {
  /** Shown as it is. */
  readonly label: string
  readonly isThere: boolean
  /** Null where it is not known. */
  readonly size: string | null
  readonly accept: string
  readonly busy: boolean
  readonly disabled: boolean
  readonly onFile: (file: File) => void
}

/** A medium that is uploaded as soon as its file is chosen. */
export function SampleMediaField({
  label,
  isThere,
  size,
  accept,
  busy,
  disabled,
  onFile,
}: SampleMediaFieldProps) {
  const { t } = useI18n()
  const input = useRef<HTMLInputElement>(null)
  return (
    <li>
      <b>
        <QuietLabel text={label} />
      </b>
      <Chip tone={isThere ? 'ok' : 'neutral'}>
        {isThere ? [t('已上传'), size].filter(Boolean).join(' · ') : t('未上传')}
      </Chip>
      <BusyButton
        small
        busy={busy}
        busyText={t('上传中…')}
        disabled={disabled}
        onClick={() => input.current?.click()}
      >
        {t(isThere ? '重新上传' : '上传')}
      </BusyButton>
      <input
        ref={input}
        type="file"
        hidden
        accept={accept}
        aria-label={label}
        onChange={({ target }) => {
          const [file] = target.files ?? []
          // Emptied, so that the same file can be chosen again.
          target.value = ''
          if (file) onFile(file)
        }}
      />
    </li>
  )
}
