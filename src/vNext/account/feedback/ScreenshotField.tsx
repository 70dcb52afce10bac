import { ImagePlus, X } from 'lucide-react'
import { type ChangeEvent, useRef, useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useRunGuard } from '../../shell/kit/data/useRunGuard'
import { compressImageToDataUrl, dataUrlByteLength } from '../../shell/kit/device/compressImage'
import { BusyButton, Button, FieldError } from '../../shell/kit/ui'
import { FEEDBACK_SCREENSHOT_MAX_BYTES } from './feedbackSubmission'

interface ScreenshotFieldProps {
  /** A data address. */
  readonly value: string | null
  readonly onChange: (screenshot: string | null) => void
  /** A chosen picture is being made smaller. */
  readonly isReading: boolean
  readonly onReading: (isReading: boolean) => void
}

export function ScreenshotField({ value, onChange, isReading, onReading }: ScreenshotFieldProps) {
  const { t } = useI18n()
  const input = useRef<HTMLInputElement>(null)
  const startRun = useRunGuard()
  const [error, setError] = useState<string | null>(null)

  const take = async (file: File) => {
    const isWanted = startRun()
    setError(null)
    onReading(true)
    try {
      const screenshot = await compressImageToDataUrl(file)
      if (!isWanted()) return
      const isTooLarge = dataUrlByteLength(screenshot) > FEEDBACK_SCREENSHOT_MAX_BYTES
      if (isTooLarge) setError(t('这张图压缩后仍超过 1.5MB，换一张小一点的截图'))
      else onChange(screenshot)
    } catch (failure) {
      if (isWanted()) setError((failure instanceof Error && failure.message) || t('只能选择图片文件'))
    }
    if (isWanted()) onReading(false)
  }
  const onPicked = (event: ChangeEvent<HTMLInputElement>) => {
    const [file] = event.target.files ?? []
    // Emptied, so that the same file can be chosen again.
    event.target.value = ''
    if (file) void take(file)
  }
  const remove = () => {
    setError(null)
    onChange(null)
  }

  return (
    <div className="qc-feedback-pick">
      <input ref={input} type="file" accept="image/*" hidden aria-label={t('附带截图')} onChange={onPicked} />
      {value ? (
        <>
          <img className="qc-feedback-shot" src={value} alt={t('已选截图')} />
          <Button small variant="ghost" onClick={remove}>
            <X size={15} className="qc-icon" />
            {t('移除截图')}
          </Button>
        </>
      ) : (
        <BusyButton small variant="ghost" busy={isReading} onClick={() => input.current?.click()}>
          <ImagePlus size={15} className="qc-icon" />
          {t('附带截图')}
        </BusyButton>
      )}
      <p className="qc-hint">{t('截图只保留一个月，仅开发者可见')}</p>
      {error && <FieldError>{error}</FieldError>}
    </div>
  )
}
