import type { GalleryImage } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { readLocalImageBlob } from '../../core/storage/imageLibrary'
import { type RetryableSource, useApiBlobUrl } from '../../shell/kit/device/useApiBlobUrl'
import { useWorkSource } from './useMediaSource'

/** A picture of this device's works library. */
export function useLocalImageSource(
  userId: string | undefined,
  imageId: string,
  { enabled = true }: { readonly enabled?: boolean } = {},
): RetryableSource {
  return useApiBlobUrl(
    async () => {
      const blob = userId ? await readLocalImageBlob(userId, imageId) : null
      if (!blob) throw new Error('not in the library')
      return blob
    },
    [userId, imageId],
    { enabled },
  )
}

interface ShownImageOptions {
  /** Freshly finished on this device, as a data URL. */
  readonly pasted: string | undefined
  /** The library holds the finished form of it. */
  readonly isFinishedHere: boolean
  readonly enabled: boolean
}

/** The picture as the user finished it, else as the backend keeps it. */
export function useShownImageSource(
  image: GalleryImage,
  { pasted, isFinishedHere, enabled }: ShownImageOptions,
): RetryableSource {
  const userId = useSession().user?.id
  const finished = useLocalImageSource(userId, image.id, { enabled: enabled && isFinishedHere && !pasted })
  const usesFinished = isFinishedHere && !finished.failed
  const kept = useWorkSource(image, { enabled: enabled && !pasted && !usesFinished })
  if (pasted) return { ...kept, src: pasted, ext: 'jpg', failed: false }
  return usesFinished ? finished : kept
}
