import { useRef, useState } from 'react'
import { translate } from '../../../core/i18n/translate'
import { useRunGuard } from '../../../shell/kit/data/useRunGuard'
import { compressImageToDataUrl, dataUrlByteLength } from '../../../shell/kit/device/compressImage'

const MAX_IMAGE_BYTES = 2 * 1024 * 1024

interface PickedImage {
  /** A data address. */
  readonly image: string | null
  readonly error: string | null
  readonly processing: boolean
}

const NO_IMAGE: PickedImage = { image: null, error: null, processing: false }

export interface BroadcastImagePicker extends PickedImage {
  readonly pick: (file: File) => void
  readonly clear: () => void
  /** As it is now, not as it was when the screen was drawn: false while a picture is awaited or was refused. */
  readonly canPublish: () => boolean
}

interface BroadcastImageOptions {
  /**
   * As the form opens: a picture was chosen before the page went away. It is too large to be kept, and must not be
   * left out unnoticed.
   */
  readonly isLost: boolean
  readonly onChange: (hasPicture: boolean) => void
}

/** The one picture of a broadcast, made small enough to send. The latest choice counts. */
export function useBroadcastImage({ isLost, onChange }: BroadcastImageOptions): BroadcastImagePicker {
  const startRun = useRunGuard()
  const [picked, setPicked] = useState(() =>
    isLost ? { ...NO_IMAGE, error: translate('配图没能保留：请重新选择，或移除配图') } : NO_IMAGE,
  )
  const isSettled = useRef(!isLost)

  const pick = async (file: File) => {
    const isWanted = startRun()
    isSettled.current = false
    setPicked({ ...NO_IMAGE, processing: true })
    onChange(true)
    const next = await readImage(file)
    if (!isWanted()) return
    isSettled.current = next.error === null
    setPicked(next)
  }
  const clear = () => {
    startRun()
    isSettled.current = true
    setPicked(NO_IMAGE)
    onChange(false)
  }
  return { ...picked, pick: file => void pick(file), clear, canPublish: () => isSettled.current }
}

async function readImage(file: File): Promise<PickedImage> {
  try {
    const image = await compressImageToDataUrl(file)
    if (dataUrlByteLength(image) <= MAX_IMAGE_BYTES) return { ...NO_IMAGE, image }
    return { ...NO_IMAGE, error: translate('这张图压缩后仍超过 2MB，换一张小一点的') }
  } catch (failure) {
    const reason = failure instanceof Error && failure.message
    return { ...NO_IMAGE, error: reason || translate('只能选择图片文件') }
  }
}
