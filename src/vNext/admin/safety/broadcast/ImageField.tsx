import { ImagePlus, RefreshCw, X } from 'lucide-react'
import { type ChangeEvent, type ComponentProps, useRef } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, Field, Spinner, useField } from '../../../shell/kit/ui'
import { QuietLabel } from '../../shared/QuietLabel'
import type { BroadcastImagePicker } from './useBroadcastImage'

interface ImageFieldProps {
  readonly picker: BroadcastImagePicker
  readonly hint: string
}

export function ImageField({ picker, hint }: ImageFieldProps) {
  const { t } = useI18n()
  const { image, error, processing, clear } = picker
  const input = useRef<HTMLInputElement>(null)
  const choose = () => input.current?.click()
  const onChosen = (event: ChangeEvent<HTMLInputElement>) => {
    const [file] = event.target.files ?? []
    // Emptied, so that the same file can be chosen again.
    event.target.value = ''
    if (file) picker.pick(file)
  }
  return (
    <Field
      className="qc-admin-field qc-broadcast-image"
      label={<QuietLabel text={t('配图（选填）')} />}
      hint={hint}
      error={error}
    >
      <FileInput ref={input} accept="image/*" onChange={onChosen} />
      {image && <img className="qc-broadcast-picked" src={image} alt={t('已选配图')} />}
      <div className="qc-broadcast-pick">
        <Button small onClick={choose}>
          {image ? <RefreshCw size={15} className="qc-icon" /> : <ImagePlus size={15} className="qc-icon" />}
          {t(image ? '换一张' : '添加配图')}
        </Button>
        {processing && (
          <span role="status">
            <Spinner size={14} />
            {t('图片处理中…')}
          </span>
        )}
        {(image || processing || error) && (
          <Button small variant="ghost" onClick={clear}>
            <X size={15} className="qc-icon" />
            {t('移除配图')}
          </Button>
        )}
      </div>
    </Field>
  )
}

/** Out of sight: the buttons and the label open it. */
const FileInput = (props: ComponentProps<'input'>) => <input {...useField()} {...props} type="file" hidden />
