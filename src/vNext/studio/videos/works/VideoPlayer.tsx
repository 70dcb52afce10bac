import { CircleAlert, X } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { RetryableSource } from '../../../shell/kit/device/useApiBlobUrl'
import { Button, IconButton, Spinner, useModalFocusTrap } from '../../../shell/kit/ui'
import { Surface } from '../../../shell/kit/ui/modal/Surface'
import { useSurfacePlace } from '../../../shell/kit/ui/modal/useSurfacePlace'
import './videoPlayer.css'

interface VideoPlayerProps {
  readonly label: string
  readonly source: Pick<RetryableSource, 'src' | 'failed' | 'retry'>
  readonly loop?: boolean
  readonly onClose: () => void
  /** What is known of the film, and what can be done with it. */
  readonly children: ReactNode
}

/** A film over the whole window, with the lights off. */
export function VideoPlayer({ label, source, loop, onClose, children }: VideoPlayerProps) {
  const { t } = useI18n()
  const panel = useRef<HTMLElement>(null)
  const { marker, host, stack } = useSurfacePlace(true, true, '.vnext')
  useModalFocusTrap(true, panel, onClose, host !== undefined)
  return (
    <Surface marker={marker} host={host} mounted>
      <section
        ref={panel}
        className="qc-vid-player"
        data-theme="dark"
        style={stack}
        role="dialog"
        aria-modal="true"
        aria-label={label}
        tabIndex={-1}
      >
        <header>
          <IconButton label={t('关闭')} onClick={onClose}>
            <X size={22} className="qc-icon" />
          </IconButton>
        </header>
        <Film key={source.src} {...source} loop={loop} />
        <div className="qc-vid-player-info">{children}</div>
      </section>
    </Surface>
  )
}

function Film({ src, failed, retry, loop }: VideoPlayerProps['source'] & { loop: boolean | undefined }) {
  const { t } = useI18n()
  const [isBroken, setIsBroken] = useState(false)
  if (failed || isBroken) {
    const tryAgain = () => {
      setIsBroken(false)
      retry()
    }
    return (
      <div className="qc-vid-player-film" role="alert">
        <CircleAlert size={24} className="qc-icon" />
        <p>{t('视频加载失败，请稍后重试')}</p>
        <Button variant="ghost" onClick={tryAgain}>
          {t('重试')}
        </Button>
      </div>
    )
  }
  return (
    <div className="qc-vid-player-film">
      {src ? (
        // biome-ignore lint/a11y/useMediaCaption: generated films come without captions
        <video src={src} controls autoPlay playsInline loop={loop} onError={() => setIsBroken(true)} />
      ) : (
        <Spinner size={28} />
      )}
    </div>
  )
}
