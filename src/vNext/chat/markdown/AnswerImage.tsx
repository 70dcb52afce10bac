import { ImageDown } from 'lucide-react'
import { type ComponentProps, type MouseEvent, use, useMemo } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { BUILD_SETTINGS } from '../../core/settings'
import { AnswerContext } from './AnswerContext'
import { safeAddress } from './addresses'
import { sanitizeSvgAddress } from './inlineSvg'
import { OutsidePicture } from './OutsidePicture'

const IMAGE_SOURCE = /^(?:https?:|blob:|data:image\/)/i

/**
 * A picture of an answer. Fetching one tells its server whatever the address says, so one from outside waits for
 * a press, which then shows all of the answer.
 */
export function AnswerImage({ src, alt = '', title }: ComponentProps<'img'>) {
  const { t } = useI18n()
  const { hasOutsidePictures, showOutsidePictures } = use(AnswerContext)
  const address = useMemo(() => cleanAddress(typeof src === 'string' ? src : undefined), [src])
  if (!address) return alt
  const host = outsideHost(address)
  if (host === null) {
    return <img src={address} alt={alt} title={title} loading="lazy" referrerPolicy="no-referrer" />
  }
  if (hasOutsidePictures) return <OutsidePicture address={address} alt={alt} title={title || alt || host} />
  const show = (event: MouseEvent) => {
    // The picture may stand in a link, which is not meant.
    event.preventDefault()
    event.stopPropagation()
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
  return address && /^data:image\/svg/i.test(address) ? sanitizeSvgAddress(address) : address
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
