import { ImageDown } from 'lucide-react'
import { type ComponentProps, type MouseEvent, use, useLayoutEffect, useMemo, useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { BUILD_SETTINGS } from '../../core/settings'
import { AnswerContext } from './AnswerContext'
import { safeAddress } from './addresses'
import { isDeadly, paintGuarded } from './drawingGuard'
import { sanitizeSvgAddress } from './inlineSvg'
import { OutsidePicture } from './OutsidePicture'

const IMAGE_SOURCE = /^(?:https?:|blob:|data:image\/)/i
const DRAWING = /^data:image\/svg/i

/**
 * A picture of an answer. Fetching one tells its server whatever the address says, so one from outside waits for
 * a press, which then shows all of the answer.
 */
export function AnswerImage({ src, alt = '', title }: ComponentProps<'img'>) {
  const { t } = useI18n()
  const { hasOutsidePictures, showOutsidePictures } = use(AnswerContext)
  const [isMissing, setIsMissing] = useState(false)
  const address = useMemo(() => cleanAddress(src), [src])
  useLayoutEffect(() => (src && DRAWING.test(src) ? paintGuarded(src) : undefined), [src])
  if (!address) return alt
  const host = outsideHost(address)
  if (host === null) {
    return <img src={address} alt={alt} title={title} loading="lazy" referrerPolicy="no-referrer" />
  }
  if (hasOutsidePictures && !isMissing) {
    return (
      <OutsidePicture address={address} title={title || alt || host} onMissing={() => setIsMissing(true)} />
    )
  }
  const show = (event: MouseEvent) => {
    // The picture may stand in a link, which is not meant.
    event.preventDefault()
    event.stopPropagation()
    setIsMissing(false)
    showOutsidePictures()
  }
  return (
    <button type="button" className="qc-md-picture" onClick={show}>
      <ImageDown size={18} className="qc-icon" />
      <span>
        {alt && <b>{alt}</b>}
        {t('显示来自 {host} 的图片', { host })}
      </span>
    </button>
  )
}

function cleanAddress(source: string | undefined): string | null | undefined {
  const address = safeAddress(source, IMAGE_SOURCE)
  if (!address || !DRAWING.test(address)) return address
  return isDeadly(address) ? null : sanitizeSvgAddress(address)
}

/** The host of an address that leads away from the application and its backend, else null. */
function outsideHost(address: string): string | null {
  if (!URL.canParse(address, location.href)) return ''
  const { protocol, origin, host } = new URL(address, location.href)
  const isWithin = protocol === 'data:' || protocol === 'blob:' || ownOrigins().includes(origin)
  return isWithin ? null : host
}

function ownOrigins(): readonly string[] {
  const { apiBaseUrl, apiLines } = BUILD_SETTINGS
  const bases = [apiBaseUrl, ...apiLines.split(',')].map(base => base.trim())
  return [location.origin, ...bases.filter(base => URL.canParse(base)).map(base => new URL(base).origin)]
}
