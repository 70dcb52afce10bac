import { loadImageFromUrl, maskFeatherPx, sameAspectRatio } from '../../core/storage/maskEdit'
import { picturePen } from '../../shell/kit/device/picturePen'

/** The picture that was edited, and the paint that marks where. Data URLs of equal size. */
export interface MaskEdit {
  readonly base: string
  readonly overlay: string
}

export interface MaskedComposite {
  readonly dataUrl: string
  readonly width: number
  readonly height: number
}

interface MaskedEditResult {
  readonly baseDataUrl: string
  readonly overlayDataUrl: string
  /** The whole picture as the model gave it back. */
  readonly editedBlob: Blob
}

const JPEG_QUALITY = 0.92

/**
 * Pastes the painted region of a model's answer back onto the untouched base, so that nothing outside it
 * changes. Null where the two have different shapes, or where this device cannot draw them.
 */
export async function compositeMaskedEdit({
  baseDataUrl,
  overlayDataUrl,
  editedBlob,
}: MaskedEditResult): Promise<MaskedComposite | null> {
  const editedUrl = URL.createObjectURL(editedBlob)
  try {
    const [base, overlay, edited] = await Promise.all(
      [baseDataUrl, overlayDataUrl, editedUrl].map(loadImageFromUrl),
    )
    if (!base || !overlay || !edited) return null
    const { naturalWidth: width, naturalHeight: height } = base
    if (!sameAspectRatio(width, height, edited.naturalWidth, edited.naturalHeight)) return null

    const region = newLayer(width, height)
    region.drawImage(edited, 0, 0, width, height)
    region.globalCompositeOperation = 'destination-in'
    region.drawImage(featheredMask(overlay, width, height), 0, 0)

    const result = newLayer(width, height)
    result.drawImage(base, 0, 0, width, height)
    result.drawImage(region.canvas, 0, 0)
    return { dataUrl: result.canvas.toDataURL('image/jpeg', JPEG_QUALITY), width, height }
  } catch {
    // The caller keeps the model's picture and says so.
    return null
  } finally {
    URL.revokeObjectURL(editedUrl)
  }
}

const newLayer = (width: number, height: number): CanvasRenderingContext2D =>
  picturePen(Object.assign(document.createElement('canvas'), { width, height }))

function featheredMask(overlay: HTMLImageElement, width: number, height: number): HTMLCanvasElement {
  const radius = maskFeatherPx(width, height)
  const mask = newLayer(width, height)
  if (canBlur()) {
    mask.filter = `blur(${radius}px)`
    mask.drawImage(overlay, 0, 0, width, height)
    return mask.canvas
  }
  mask.drawImage(overlay, 0, 0, width, height)
  return smear(smear(mask.canvas, radius, 0), 0, radius)
}

let canBlurHere: boolean | null = null

/** Some browsers take the filter and draw as if there were none: only a drawing tells. */
function canBlur(): boolean {
  if (canBlurHere === null) {
    const probe = newLayer(9, 9)
    probe.filter = 'blur(2px)'
    probe.fillRect(4, 4, 1, 1)
    canBlurHere = (probe.getImageData(2, 4, 1, 1).data[3] ?? 0) > 0
  }
  return canBlurHere
}

/** In parts of the radius. */
const SMEAR_STEPS = Array.from({ length: 17 }, (_, index) => (index - 8) / 4)
const bell = (distance: number) => Math.exp((-distance * distance) / 2)
const BELL_SUM = SMEAR_STEPS.reduce((sum, step) => sum + bell(step), 0)

/** Blurs along one axis: many faint copies of the picture, each moved a little. */
function smear(picture: HTMLCanvasElement, radiusX: number, radiusY: number): HTMLCanvasElement {
  const layer = newLayer(picture.width, picture.height)
  layer.globalCompositeOperation = 'lighter'
  for (const step of SMEAR_STEPS) {
    // A little more than their share, since rounding loses some of each copy.
    layer.globalAlpha = (1.04 * bell(step)) / BELL_SUM
    layer.drawImage(picture, step * radiusX, step * radiusY)
  }
  return layer.canvas
}
