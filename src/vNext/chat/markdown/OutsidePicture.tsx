import { useEffect, useRef, useState } from 'react'
import { useLatest } from '../../shell/kit/data/useLatest'
import { Spinner } from '../../shell/kit/ui'
import { FramedPage } from './FramedPage'

/** Without a network the frame holds a notice of the browser's, which tells nothing. */
const LONGEST_WAIT_MS = 20_000

interface OutsidePictureProps {
  readonly address: string
  readonly title: string
  readonly onMissing: () => void
}

/** A picture from outside, which the application's own policy keeps out. Its frame takes on its size. */
export function OutsidePicture({ address, title, onMissing }: OutsidePictureProps) {
  const frame = useRef<HTMLIFrameElement>(null)
  const [size, setSize] = useState<{ readonly width: number; readonly height: number }>()
  const giveUp = useLatest(onMissing)
  useEffect(() => {
    if (size) return
    const timer = setTimeout(() => giveUp.current(), LONGEST_WAIT_MS)
    const hear = ({ source, data }: MessageEvent) => {
      if (!source || source !== frame.current?.contentWindow) return
      const [width = 0, height = 0] = String(data).split('x').map(Number)
      if (width > 0 && height > 0) setSize({ width, height })
      else giveUp.current()
    }
    addEventListener('message', hear)
    return () => {
      clearTimeout(timer)
      removeEventListener('message', hear)
    }
  }, [size, giveUp])

  const style = size && { width: size.width, height: 'auto', aspectRatio: `${size.width} / ${size.height}` }
  return (
    <>
      {!size && (
        <span className="qc-md-picture" role="status">
          <Spinner />
          {title}
        </span>
      )}
      <FramedPage
        ref={frame}
        className={size ? undefined : 'is-awaited'}
        title={title}
        code={pictureAlone(address)}
        style={style}
      />
    </>
  )
}

/**
 * A page of the picture that tells its size; 0 where it does not come. It is measured before it fills the frame, since
 * in Safari a drawing is as large as its place.
 */
const pictureAlone = (address: string): string => `<!doctype html>
<style>body { margin: 0; overflow: hidden } img { display: block }</style>
<img src="${address.replace(/[&"]/g, mark => `&#${mark.charCodeAt(0)};`)}" alt="" referrerpolicy="no-referrer"
  onload="parent.postMessage(naturalWidth + 'x' + naturalHeight, '*'); style.width = '100%'"
  onerror="parent.postMessage('0x0', '*')">`
