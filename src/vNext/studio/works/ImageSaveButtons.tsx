import { Download, Share2 } from 'lucide-react'
import { useState } from 'react'
import { isNativeApp } from '../../core/device/platform'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { canShareFiles, saveOrShareFile } from '../../shell/kit/device/saveOrShareFile'
import { reportSave } from '../../shell/kit/device/saveOutcome'
import { Button, Spinner, useToast } from '../../shell/kit/ui'

interface ImageSaveButtonsProps {
  readonly id: string
  readonly src: string | null
  readonly ext: string
}

/** Brings the picture as it is shown to the user's files, album or share sheet. */
export function ImageSaveButtons({ id, src, ext }: ImageSaveButtonsProps) {
  const { t } = useI18n()
  const toast = useToast()
  const [isBusy, setIsBusy] = useState(false)
  const isInShell = isNativeApp()

  const save = async (intent?: 'share') => {
    if (!src || isBusy) return
    setIsBusy(true)
    const name = t('栖川文生图-{id}.{ext}', { id: id.slice(0, 8), ext })
    const saving = fetch(src)
      .then(response => response.blob())
      .then(blob => saveOrShareFile(blob, name, intent && { intent }))
    await reportSave(toast, saving, t('保存失败，请重试'))
    setIsBusy(false)
  }
  const label = t(isInShell ? '保存' : '下载文件')
  const isDisabled = !src || isBusy
  return (
    <>
      <Button small variant="ghost" title={label} disabled={isDisabled} onClick={() => void save()}>
        {isBusy ? <Spinner size={15} /> : <Download size={15} className="qc-icon" />}
        <span>{label}</span>
      </Button>
      {!isInShell && canShareFiles() && (
        <Button
          small
          variant="ghost"
          title={t('分享图片')}
          disabled={isDisabled}
          onClick={() => void save('share')}
        >
          <Share2 size={15} className="qc-icon" />
          <span>{t('分享图片')}</span>
        </Button>
      )}
    </>
  )
}
