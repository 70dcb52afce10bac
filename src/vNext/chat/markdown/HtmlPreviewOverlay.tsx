import { Eye, X } from 'lucide-react'
import { useEffect, useState } from 'react'
import { loadNativeSse } from '../../core/device/nativeSse'
import { getNativePlatform } from '../../core/device/platform'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { previewText } from '../../core/i18n/preview'
import { IconButton } from '../../shell/kit/ui'
import { FramedPage } from './FramedPage'
import { FullPage } from './FullPage'

interface HtmlPreviewOverlayProps {
  readonly code: string
  readonly onClose: () => void
}

export function HtmlPreviewOverlay({ code, onClose }: HtmlPreviewOverlayProps) {
  const { t } = useI18n()
  const runsScripts = useRunsScripts()
  return (
    <FullPage className="md-preview" label={previewText('previewTitle')} onClose={onClose}>
      <header>
        <Eye size={18} className="qc-icon" />
        <h2>{previewText('previewTitle')}</h2>
        <IconButton label={t('关闭')} onClick={onClose}>
          <X size={20} className="qc-icon" />
        </IconButton>
      </header>
      {runsScripts && <FramedPage title="preview" code={code} />}
      {runsScripts === false && (
        <>
          {/<script/i.test(code) && (
            <p className="qc-hint">{t('这里不运行网页脚本，完整效果请在浏览器里打开栖川查看')}</p>
          )}
          <iframe title="preview" sandbox="" srcDoc={code} />
        </>
      )}
    </FullPage>
  )
}

/**
 * Whether the page may run its scripts; null until that is known. On an iPhone every frame finds the way to the
 * shell's plugins, also one within the page, and with it the stored sign-in. The shell has to keep them out.
 */
function useRunsScripts(): boolean | null {
  const [isAllowed, setIsAllowed] = useState(getNativePlatform() === 'ios-app' ? null : true)
  useEffect(() => {
    if (isAllowed !== null) return
    loadNativeSse()
      .then(async shell => setIsAllowed((await shell.getFrameRules?.())?.mainFrameOnly === true))
      .catch(() => setIsAllowed(false))
  }, [isAllowed])
  return isAllowed
}
