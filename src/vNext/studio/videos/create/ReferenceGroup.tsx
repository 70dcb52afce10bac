import { useStore } from 'zustand'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { ReferenceImageSlot } from '../../shared/ReferenceImageSlot'
import { StudioGroup } from '../../shared/StudioGroup'
import type { ShotForm } from './createShotForm'

/** The picture that the video starts from. */
export function ReferenceGroup({ form, disabled }: { form: ShotForm; disabled: boolean }) {
  const { t } = useI18n()
  const { reference, isUploading, referenceError } = useStore(form.store)
  const label = t('参考图')
  return (
    <StudioGroup title={label}>
      <ReferenceImageSlot
        label={label}
        dataUrl={reference?.preview}
        disabled={disabled}
        busy={isUploading}
        onPick={file => void form.pickReference(file)}
        onRemove={form.removeReference}
      />
      {isUploading ? (
        <p className="qc-hint">{t('正在上传参考图…')}</p>
      ) : referenceError ? (
        <p className="qc-error" role="alert">
          {referenceError} {t('点上方图框重新选择。')}
        </p>
      ) : (
        <p className="qc-hint">
          {t(
            reference
              ? '生成时会以这张图为画面起点，描述里写清要它怎么动。参考图 3 小时内有效，过期需重新选。'
              : '选一张图作为画面起点（jpeg / png，会自动压缩）。',
          )}
        </p>
      )}
    </StudioGroup>
  )
}
