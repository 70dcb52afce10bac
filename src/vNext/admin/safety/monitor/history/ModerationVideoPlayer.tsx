import { Film } from 'lucide-react'
import { useState } from 'react'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useApiBlobUrl } from '../../../../shell/kit/device/useApiBlobUrl'
import { BusyButton } from '../../../../shell/kit/ui'

/** A clip that is fetched only when somebody wants to see it. */
export function ModerationVideoPlayer({ videoId }: { readonly videoId: string }) {
  return <Player key={videoId} videoId={videoId} />
}

function Player({ videoId }: { readonly videoId: string }) {
  const { t } = useI18n()
  const [isWanted, setIsWanted] = useState(false)
  const { src, failed, retry } = useApiBlobUrl(api => api.admin.moderationImage(videoId), [videoId], {
    enabled: isWanted,
  })
  // biome-ignore lint/a11y/useMediaCaption: the clips have none
  if (src) return <video className="qc-userlog-clip" src={src} controls playsInline />
  return (
    <BusyButton
      small
      className="qc-userlog-play"
      busy={isWanted && !failed}
      onClick={failed ? retry : () => setIsWanted(true)}
    >
      <Film size={14} className="qc-icon" />
      {t(failed ? '成片拉取失败，点击重试' : '看成片')}
    </BusyButton>
  )
}
