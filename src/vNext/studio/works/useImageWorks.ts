import { useCallback, useMemo, useRef, useState } from 'react'
import type { GalleryImage } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { serverNow } from '../../core/serverClock'
import { deleteLocalImage, type LocalImageMeta, listLocalImages } from '../../core/storage/imageLibrary'
import { useAction } from '../../shell/kit/data/useAction'
import { type AsyncResourceState, useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { useLatest } from '../../shell/kit/data/useLatest'
import { useNow } from '../../shell/kit/data/useNow'
import { type LoadedPages, usePages } from '../../shell/kit/data/usePagedList'
import { useToast } from '../../shell/kit/ui'
import { keepsPictures } from './keepsPictures'
import { relayWorks } from './relayWorks'
import { removeWork } from './removeWork'
import { syncImage } from './syncImage'
import { type ImageSaving, type SaveStatus, useImageSaving } from './useImageSaving'

const NO_IMAGES: readonly GalleryImage[] = []
const idOf = ({ id }: { readonly id: string }) => id

interface Results {
  /** Of the latest generation. */
  readonly current: readonly GalleryImage[]
  /** Of the generations before it, the newest first. */
  readonly earlier: readonly GalleryImage[]
}

export interface ImageWorks {
  readonly current: readonly GalleryImage[]
  readonly relay: LoadedPages<GalleryImage>
  readonly relayImages: readonly GalleryImage[]
  readonly local: AsyncResourceState<readonly LocalImageMeta[]>
  readonly localImages: readonly LocalImageMeta[]
  /** The records of this device by id. */
  readonly localById: ReadonlyMap<string, LocalImageMeta>
  readonly pasted: ImageSaving['pasted']
  readonly now: number
  readonly save: ImageSaving['save']
  /** The pictures that are listed here and whose way into the library is worth a word. */
  readonly imagesWithStatus: (status: SaveStatus) => readonly GalleryImage[]
  readonly isBeingSaved: (id: string) => boolean
  /** Removed from the cloud during this visit. */
  readonly isRemoved: (id: string) => boolean
  readonly armed: string | null
  readonly arm: (key: string | null) => void
  readonly sync: WorkAction<string>
  readonly removeFromCloud: WorkAction<string>
  readonly deleteLocal: WorkAction<string>
  readonly keep: WorkAction<GalleryImage>
  /** The pictures that the backend is known to have made; null while its list is not there. */
  readonly knownImages: () => readonly GalleryImage[] | null
  readonly makeRoom: () => void
  readonly showResults: (images: readonly GalleryImage[]) => void
}

interface WorkAction<Input> {
  readonly run: (input: Input) => void
  readonly busyTarget: string | null
}

/** The pictures of the image studio: just made, kept on this device, and waiting in the relay box. */
export function useImageWorks(): ImageWorks {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const userId = useSession().user?.id ?? ''
  const now = useNow(60_000, serverNow)
  const [results, setResults] = useState<Results>({ current: [], earlier: [] })
  const [removedIds, setRemovedIds] = useState<ReadonlySet<string>>(new Set())
  const [synced, setSynced] = useState<ReadonlyMap<string, GalleryImage>>(new Map())
  const [armed, arm] = useState<string | null>(null)

  const relay = usePages(cursor => api.images.list(cursor ? { cursor } : undefined), [api], idOf)
  const local = useAsyncResource<readonly LocalImageMeta[]>(
    async () => (userId ? listLocalImages(userId) : []),
    [userId],
    { keepDataOnError: true },
  )
  const reloadLocal = local.reload
  const { statuses, pasted, save, isUnfinished } = useImageSaving(reloadLocal)

  const isWarned = useRef(false)
  const warnOfLibrary = useCallback(() => {
    if (!isWarned.current) toast(t('本机作品库不可用（可能是隐私模式），请及时下载或同步图片'))
    isWarned.current = true
  }, [toast, t])

  const sync = useAction({
    send: (id: string) => syncImage(api, userId, id),
    isRepeatable: true,
    targetOf: id => id,
    onDone: (image, id) => {
      setSynced(known => new Map(known).set(id, image).set(image.id, image))
      setResults(({ current, earlier }) => ({
        current: current.map(result => (result.id === id ? image : result)),
        earlier,
      }))
      if (image.id !== id) reloadLocal()
      toast(t('已同步，云端保留 72 小时，请在其他设备及时取回'))
    },
  })
  const removeFromCloud = useAction({
    send: (id: string) => removeWork(api, id),
    isRepeatable: true,
    targetOf: id => id,
    onDone: (_, id) => {
      const isOther = (image: GalleryImage) => image.id !== id
      setResults(({ current, earlier }) => ({
        current: current.filter(isOther),
        earlier: earlier.filter(isOther),
      }))
      setRemovedIds(known => new Set(known).add(id))
      arm(null)
      toast(t('已从云端移除'))
    },
  })
  const deleteLocal = useAction({
    send: async (id: string) => userId !== '' && (await deleteLocalImage(userId, id)),
    targetOf: id => id,
    onDone: isDeleted => {
      if (!userId) toast(t('未登录，暂时管不了本机作品'))
      else if (!isDeleted) toast(t('本机作品库不可用（可能是隐私模式），这张图暂时删不掉'))
      else toast(t('已删除本机作品'))
      if (isDeleted) reloadLocal()
      if (isDeleted || !userId) arm(null)
    },
  })
  const keep = useAction({
    send: async (image: GalleryImage) => {
      if (await save([image])) return 'saved'
      return (await keepsPictures()) ? 'failed' : 'unkept'
    },
    targetOf: idOf,
    onDone: outcome => {
      if (outcome === 'saved') toast(t('已存到本机'))
      else if (outcome === 'failed') toast(t('图片尚未存入本机作品库，请重试或下载文件'))
      else warnOfLibrary()
    },
  })

  const firstPage = relay.first.data?.items ?? NO_IMAGES
  const pushedOut = usePushedOut(firstPage)
  const { items, furtherCount } = relay
  const listed = useMemo(() => {
    const end = firstPage.length
    return furtherCount === 0 ? items : [...items.slice(0, end), ...pushedOut, ...items.slice(end)]
  }, [items, furtherCount, firstPage, pushedOut])
  const relayImages = useMemo(
    () => relayWorks({ ...results, listed, removedIds, synced, now }),
    [results, listed, removedIds, synced, now],
  )
  const records = local.data ?? []
  const localById = useMemo(() => new Map(local.data?.map(record => [record.id, record])), [local.data])
  const currentIds = new Set(results.current.map(idOf))

  const statusOf = (id: string) => statuses.get(id) ?? (localById.get(id)?.pasteFailed ? 'paste' : null)
  const isListed = relay.first.data !== undefined
  const latest = useLatest({ ...results, listed, isListed })

  return {
    current: results.current,
    relay,
    relayImages,
    local,
    localImages: records.filter(({ id }) => !currentIds.has(id)),
    localById,
    pasted,
    now,
    save,
    imagesWithStatus: status =>
      [...results.current, ...(relay.first.data ? relayImages : NO_IMAGES)].filter(
        ({ id }) => statusOf(id) === status,
      ),
    isBeingSaved: isUnfinished,
    isRemoved: id => removedIds.has(id),
    armed,
    arm,
    sync,
    removeFromCloud,
    deleteLocal,
    keep,
    knownImages: useCallback(() => {
      const { current, earlier, listed, isListed } = latest.current
      const known = [...current, ...earlier, ...listed]
      return known.length > 0 || isListed ? known : null
    }, [latest]),
    makeRoom: useCallback(
      () =>
        setResults(({ current, earlier }) => {
          const known = new Set(earlier.map(idOf))
          return { current: [], earlier: [...current.filter(({ id }) => !known.has(id)), ...earlier] }
        }),
      [],
    ),
    showResults: useCallback(current => setResults(({ earlier }) => ({ current, earlier })), []),
  }
}

/**
 * What a renewed first page no longer holds because new pictures came before it. The pages behind it were
 * loaded earlier, and don't hold it either.
 */
function usePushedOut(firstPage: readonly GalleryImage[]): readonly GalleryImage[] {
  const [shelf, setShelf] = useState({ firstPage, pushedOut: NO_IMAGES })
  if (shelf.firstPage !== firstPage) {
    const ids = new Set(firstPage.map(idOf))
    const pushedOut = [...shelf.firstPage, ...shelf.pushedOut].filter(({ id }) => !ids.has(id))
    setShelf({ firstPage, pushedOut })
  }
  return shelf.pushedOut
}
