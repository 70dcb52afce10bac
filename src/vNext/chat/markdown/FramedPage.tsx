import { type ComponentProps, type SyntheticEvent, useRef } from 'react'

interface FramedPageProps extends Pick<ComponentProps<'iframe'>, 'ref' | 'className' | 'style'> {
  readonly title: string
  readonly code: string
}

/**
 * A page in an origin of its own. It takes the place of one from the server, which brings a policy of its own: a page
 * made here would inherit the application's.
 */
export function FramedPage({ title, code, ...frame }: FramedPageProps) {
  // Whatever the frame loads later, by a link in the page, is no business of this code.
  const isHandedOver = useRef(false)
  const handOver = ({ currentTarget }: SyntheticEvent<HTMLIFrameElement>) => {
    if (isHandedOver.current) return
    isHandedOver.current = true
    // The frame is sandboxed, so that it has no origin to name.
    currentTarget.contentWindow?.postMessage(code, '*')
  }
  return <iframe {...frame} title={title} sandbox="allow-scripts" src="preview.html" onLoad={handOver} />
}
