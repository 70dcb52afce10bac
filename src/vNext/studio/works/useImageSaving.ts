import { useCallback, useRef, useState } from 'react'
import type { GalleryImage } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { keepsPictures } from './keepsPictures'
import type { MaskEdit } from './maskedComposite'
import { saveGeneratedImageToLibrary } from './saveGeneratedImage'

export type SaveStatus =
  | 'saving'
  | 'failed'
  /** This device keeps no pictures, however often it is tried. */
  | 'unkept'
  /** Saved, but as the model gave it back; the painted region could not be pasted in. */
  | 'paste'

export interface ImageSaving {
  readonly statuses: ReadonlyMap<string, SaveStatus>
  /** Freshly finished pictures by id, shown in place of the backend's. */
  readonly pasted: ReadonlyMap<string, string>
  /**
   * Brings pictures into the works library, one after the other, and answers whether all are there. Without
   * an edit the one last given for a picture counts.
   */
  readonly save: (images: readonly GalleryImage[], edit?: MaskEdit | null) => Promise<boolean>
  /** A masked edit must be finished here before another device may see it. */
  readonly isUnfinished: (id: string) => boolean
}

export function useImageSaving(onSaved: () => void): ImageSaving {
  const api = useApi()
  const userId = useSession().user?.id
  const [statuses, setStatuses] = useState<ReadonlyMap<string, SaveStatus>>(new Map())
  const [pasted, setPasted] = useState<ReadonlyMap<string, string>>(new Map())
  const edits = useRef(new Map<string, MaskEdit | null>())

  const save = useCallback<ImageSaving['save']>(
    async (images, edit) => {
      if (!userId) return false
      const setStatus = (id: string, status: SaveStatus | null) =>
        setStatuses(known => {
          const next = new Map(known)
          if (status) next.set(id, status)
          else next.delete(id)
          return next
        })
      let isSaved = true
      for (const image of images) {
        if (edit !== undefined) edits.current.set(image.id, edit)
        setStatus(image.id, 'saving')
        const result = await saveGeneratedImageToLibrary(
          userId,
          api,
          image,
          edits.current.get(image.id),
        ).catch(() => null)
        const finished = result?.pasted
        if (finished) setPasted(known => new Map(known).set(image.id, finished))
        if (result?.saved) setStatus(image.id, result.pasteFailed ? 'paste' : null)
        else setStatus(image.id, (await keepsPictures()) ? 'failed' : 'unkept')
        isSaved &&= result?.saved === true
      }
      onSaved()
      return isSaved
    },
    [api, userId, onSaved],
  )
  const isUnfinished = (id: string) => {
    const status = statuses.get(id)
    const isMissing = status === 'failed' || status === 'unkept'
    return status === 'saving' || (isMissing && Boolean(edits.current.get(id)))
  }
  return { statuses, pasted, save, isUnfinished }
}
