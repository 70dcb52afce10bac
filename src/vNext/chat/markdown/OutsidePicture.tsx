import { useEffect, useRef, useState } from 'react'
import { FramedPage } from './FramedPage'

interface OutsidePictureProps {
  readonly address: string
  readonly alt: string
  readonly title: string
}

/** A picture from outside, which the application's own policy keeps out. Its frame takes on its size. */
export function OutsidePicture({ address, alt, title }: OutsidePictureProps) {
  const frame = useRef<HTMLIFrameElement>(null)
  const [size, setSize] = useState<{ readonly width: number; readonly height: number }>()
  useEffect(() => {
    const hear = ({ source, data }: MessageEvent) => {
      if (!source || source !== frame.current?.contentWindow) return
      const [width, height] = String(data).split('x').map(Number)
      if (width !== undefined && height !== undefined) setSize({ width, height })
    }
    addEventListener('message', hear)
    return () => removeEventListener('message', hear)
  }, [])

  if (size && !(size.width > 0)) return alt
  const style = size && { width: size.width, height: 'auto', aspectRatio: `${size.width} / ${size.height}` }
  return <FramedPage ref={frame} title={title} code={pictureAlone(address)} style={style} />
}

/**
 * A page of the picture that tells its size; 0 where it does not come. It is measured before it fills the frame, since
 * in Safari a drawing is as large as its place.
 */
const pictureAlone = (address: string): string => `<!doctype html>
<style>body { margin: 0; overflow: hidden } img { display: block }</style>
<img src="${address.replace(/[&"]/g, mark => `&#${mark.charCodeAt(0)};`)}" alt="" loading="lazy" referrerpolicy="no-referrer"
  onload="parent.postMessage(naturalWidth + 'x' + naturalHeight, '*'); style.width = '100%'"
  onerror="parent.postMessage('0x0', '*')">`
