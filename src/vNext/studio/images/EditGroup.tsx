import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, Spinner } from '../../shell/kit/ui'
import type { ImageEdit } from './imageFormState'
import { ReferenceSlotOf } from './ReferenceGroup'
import type { ImageStudio } from './useImageStudio'

interface EditGroupProps {
  readonly studio: ImageStudio
  readonly edit: ImageEdit
  readonly onPaint: () => void
}

/** The picture that is being changed, as a whole or where it was painted over. */
export function EditGroup({ studio, edit: { base, mask }, onPaint }: EditGroupProps) {
  const { t } = useI18n()
  const { form, isGenerating } = studio
  return (
    <div className="qc-studio-group">
      <header>
        <b>{t('正在改这张图')}</b>
        <span className="qc-imgform-line">
          {t(mask ? '已圈选局部 · 只改红色区域' : '整张图按你的描述改')}
        </span>
      </header>
      <div className="qc-imgedit">
        {base ? (
          <img src={mask?.composite ?? base} alt={t('要修改的图')} />
        ) : (
          <span className="qc-imgedit-wait" role="status" aria-label={t('图片处理中')}>
            <Spinner size={22} />
          </span>
        )}
        <div className="qc-imgedit-tools">
          <Button small disabled={!base || isGenerating} onClick={onPaint}>
            {t(mask ? '重新圈选' : '圈选局部')}
          </Button>
          {mask && (
            <Button small variant="ghost" disabled={isGenerating} onClick={() => form.setMask(null)}>
              {t('清除圈选')}
            </Button>
          )}
          <Button small variant="ghost" disabled={isGenerating} onClick={form.exitEdit}>
            {t('退出改图')}
          </Button>
        </div>
      </div>
      <ReferenceSlotOf studio={studio} purpose="target" />
      <p className="qc-hint">{t('选填 · 改的时候照着它来，如换成参考图里的制服/徽章')}</p>
    </div>
  )
}
