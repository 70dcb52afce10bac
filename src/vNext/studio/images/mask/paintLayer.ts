import { loadImageFromUrl } from '../../../core/storage/maskEdit'
import type { EditMask } from '../imageFormState'

const PAINT_COLOUR = '#ff2d2d'
export const MASK_OVERLAY_OPACITY = 0.45
const COMPOSITE_QUALITY = 0.9
/** Looking at every pixel of a large picture would take seconds. */
const SAMPLED_EVERY_PIXELS = 61
const PAINTED_ALPHA = 8

export interface Point {
  readonly x: number
  readonly y: number
}

export interface Brush {
  /** Its width on the screen, in CSS pixels. */
  readonly cssPx: number
  readonly erases: boolean
}

/** Where a pointer touches the layer, in the layer's own pixels; null while it has no size on the screen. */
export function pointOnLayer(
  layer: HTMLCanvasElement,
  { clientX, clientY }: { readonly clientX: number; readonly clientY: number },
): Point | null {
  const box = layer.getBoundingClientRect()
  if (box.width === 0 || box.height === 0) return null
  return {
    x: ((clientX - box.left) / box.width) * layer.width,
    y: ((clientY - box.top) / box.height) * layer.height,
  }
}

/** A stroke looks equally thick however large the picture is shown. */
export function paintStroke(
  layer: HTMLCanvasElement,
  { cssPx, erases }: Brush,
  points: readonly [Point, ...Point[]],
): void {
  const pen = layer.getContext('2d')
  const { width } = layer.getBoundingClientRect()
  if (!pen || width === 0) return
  const [start, ...rest] = points
  pen.globalCompositeOperation = erases ? 'destination-out' : 'source-over'
  pen.strokeStyle = PAINT_COLOUR
  pen.lineWidth = cssPx * (layer.width / width)
  pen.lineCap = 'round'
  pen.lineJoin = 'round'
  pen.beginPath()
  pen.moveTo(start.x, start.y)
  for (const { x, y } of rest.length > 0 ? rest : [start]) pen.lineTo(x, y)
  pen.stroke()
}

export function clearPaint(layer: HTMLCanvasElement): void {
  layer.getContext('2d')?.clearRect(0, 0, layer.width, layer.height)
}

/** Puts the earlier paint back, when it was made for a picture of this size. */
export async function restorePaint(layer: HTMLCanvasElement, overlay: string): Promise<void> {
  const paint = await loadImageFromUrl(overlay).catch(() => null)
  if (paint?.naturalWidth !== layer.width || paint.naturalHeight !== layer.height) return
  const pen = layer.getContext('2d')
  if (!pen) return
  pen.globalCompositeOperation = 'source-over'
  pen.drawImage(paint, 0, 0)
}

/** Looks at a sample of the pixels. */
export function isPainted(layer: HTMLCanvasElement): boolean {
  const pixels = layer.getContext('2d')?.getImageData(0, 0, layer.width, layer.height).data
  if (!pixels) return false
  for (let alpha = 3; alpha < pixels.length; alpha += 4 * SAMPLED_EVERY_PIXELS) {
    if ((pixels[alpha] ?? 0) > PAINTED_ALPHA) return true
  }
  return false
}

/** The paint alone, and the picture with the paint shining through. */
export function readMask(base: HTMLImageElement, layer: HTMLCanvasElement): EditMask | null {
  const { width, height } = layer
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const pen = canvas.getContext('2d')
  if (!pen) return null
  pen.drawImage(base, 0, 0, width, height)
  pen.globalAlpha = MASK_OVERLAY_OPACITY
  pen.drawImage(layer, 0, 0)
  return {
    composite: canvas.toDataURL('image/jpeg', COMPOSITE_QUALITY),
    overlay: layer.toDataURL('image/png'),
  }
}
