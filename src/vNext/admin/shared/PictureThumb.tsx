import type { RetryableSource } from '../../shell/kit/device/useApiBlobUrl'
import './pictureThumb.css'

interface PictureThumbProps {
  readonly source: Pick<RetryableSource, 'ext'> & { readonly src: string }
  /** What pressing it does; shown as it is, like `alt`. */
  readonly label: string
  readonly alt: string
  /** Without its ending, where the picture is only saved. */
  readonly fileName: string
}

/** A small picture that shows in a tab of its own when it is pressed. */
export function PictureThumb({ source: { src, ext }, label, alt, fileName }: PictureThumbProps) {
  // An SVG must not open in this application's name: it could run a script there.
  const target =
    ext === 'svg' ? { download: `${fileName}.svg` } : { target: '_blank', rel: 'noopener noreferrer' }
  return (
    <a className="qc-picturethumb" href={src} aria-label={label} title={label} {...target}>
      <img src={src} alt={alt} />
    </a>
  )
}
