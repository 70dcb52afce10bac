import { Download, Share2 } from 'lucide-react'
import { isNativeApp } from '../../core/device/platform'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/kit/data/useAction'
import { imageExtForMime } from '../../shell/kit/device/blobs'
import { canShareFiles, saveOrShareFile } from '../../shell/kit/device/saveOrShareFile'
import { reportSave } from '../../shell/kit/device/saveOutcome'
import { Button, Spinner, useToast } from '../../shell/kit/ui'

interface ImageSaveButtonsProps {
  readonly id: string
  readonly src: string | null
}

/** Brings the picture as it is shown to the user's files, album or share sheet. */
export function ImageSaveButtons({ id, src }: ImageSaveButtonsProps) {
  const { t } = useI18n()
  const toast = useToast()
  const isInShell = isNativeApp()
  const { run: save, busy } = useAction({
    send: (intent: 'save' | 'share') => {
      const saving = async () => {
        const blob = await (await fetch(src ?? '')).blob()
        const name = t('栖川文生图-{id}.{ext}', { id: id.slice(0, 8), ext: imageExtForMime(blob.type) })
        return saveOrShareFile(blob, name, intent === 'share' ? { intent } : {})
      }
      return reportSave(toast, saving(), t('保存失败，请重试'))
    },
  })
  const label = t(isInShell ? '保存' : '下载文件')
  const isDisabled = !src || busy
  return (
    <>
      <Button small variant="ghost" title={label} disabled={isDisabled} onClick={() => save('save')}>
        {busy ? <Spinner size={15} /> : <Download size={15} className="qc-icon" />}
        <span>{label}</span>
      </Button>
      {!isInShell && canShareFiles() && (
        <Button
          small
          variant="ghost"
          title={t('分享图片')}
          disabled={isDisabled}
          onClick={() => save('share')}
        >
          <Share2 size={15} className="qc-icon" />
          <span>{t('分享图片')}</span>
        </Button>
      )}
    </>
  )
}
