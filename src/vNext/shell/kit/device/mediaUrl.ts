import { readBlobAsDataUrl } from './blobs'

/** What browsers show without running anything in it. */
const HARMLESS_TYPE = /^(?:image\/(?!svg)[\w.+-]+|video\/[\w.+-]+|audio\/[\w.+-]+)$/

/**
 * An address for a picture or a clip that came from a server or another user. In a tab of its own an object
 * address belongs to this application, and an SVG or a page behind it could act as the user: an SVG becomes a
 * data address, which belongs to nobody, and what is no picture or clip is only ever downloaded.
 */
export async function createMediaUrl(blob: Blob): Promise<string> {
  if (/^image\/svg/i.test(blob.type)) return readBlobAsDataUrl(blob)
  const isHarmless = HARMLESS_TYPE.test(blob.type)
  return URL.createObjectURL(isHarmless ? blob : blob.slice(0, blob.size, 'application/octet-stream'))
}

/** Gives the address back; to be called once nothing shows it any more. */
export function releaseMediaUrl(url: string): void {
  if (url.startsWith('blob:')) URL.revokeObjectURL(url)
}
