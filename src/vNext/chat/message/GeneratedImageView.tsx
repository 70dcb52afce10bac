/*
 * Shows a generated picture in a place reserved from its stated size, with one button to save it
 * as a file and one to keep it in the image library on the device. Both buttons work from the
 * source that the image hook delivers, so they stay disabled until it is there. The two actions
 * also lock each other while either runs. A picture that cannot be loaded is replaced by a notice
 * without buttons.
 */
import { Check, Download, HardDriveDownload, ImageOff } from 'lucide-react'
import { type CSSProperties, useState } from 'react'
import type { ChatItem, GeneratedImageRef } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { isNativeApp } from '../../core/device/platform'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { saveLocalImages } from '../../core/storage/imageLibrary'
import { useAction } from '../../shell/kit/data/useAction'
import { canShareFiles, saveOrShareFile } from '../../shell/kit/device/saveOrShareFile'
import { reportSave } from '../../shell/kit/device/saveOutcome'
import { useImageSource } from '../../shell/kit/device/useApiBlobUrl'
import { Button, Skeleton, useToast } from '../../shell/kit/ui'

const fetchBlob = async (src: string): Promise<Blob> => (await fetch(src)).blob()

/**
 * The link is in the page just for the click. Browsers honour the file name for blob, data and
 * same-origin addresses; for others they may open the picture instead.
 */
function startDownload(href: string, download: string): void {
  const link = Object.assign(document.createElement('a'), { href, download })
  document.body.append(link)
  link.click()
  link.remove()
}

/** The picture's place before it is there, so that nothing below it moves; "1024x1536" is as wide as 2 to 3. */
function roomFor(size: string): CSSProperties | undefined {
  // The whole match turns into NaN and is skipped. A size of another form, such as "auto", leaves
  // both numbers undefined and ends in the next line, as a zero does.
  const [, width, height] = /^(\d+)x(\d+)$/.exec(size)?.map(Number) ?? []
  if (!width || !height) return undefined
  const ratio = width / height
  // The height limit is expressed through the width: for 1024x1536 the ratio is 0.67, so the width
  // stops at 40vh and the height at 60vh.
  return { width: `min(100%, ${width}px, ${60 * ratio}vh)`, height: 'auto', aspectRatio: ratio }
}

/**
 * Used while neither a readable size nor the picture is there; after that the picture sets its own
 * height.
 */
const USUAL_ROOM: CSSProperties = { width: 'min(100%, 320px)', height: 240 }

interface GeneratedImageViewProps {
  readonly image: GeneratedImageRef
  readonly modelId: ChatItem['model']
  readonly createdAt: string
}

/** A picture that an answer consists of, with the ways to keep it. */
export function GeneratedImageView({ image, modelId, createdAt }: GeneratedImageViewProps) {
  const { t } = useI18n()
  const toast = useToast()
  const { user } = useSession()
  const { src, ext, failed } = useImageSource(image.id, image.url)
  // Lives as long as this component, so a picture drawn anew can be kept again.
  const [isKept, setIsKept] = useState(false)

  const fileName = t('栖川改图-{id}.{ext}', { id: image.id.slice(0, 8), ext })
  const save = useAction({
    send: async (source: string) => {
      const saveBlob = async () => saveOrShareFile(await fetchBlob(source), fileName)
      // Where files can be shared, the bytes are fetched first and the outcome is reported;
      // elsewhere the browser downloads straight from the source.
      if (isNativeApp() || canShareFiles()) await reportSave(toast, saveBlob(), t('保存失败，请重试'))
      else startDownload(source, fileName)
    },
  })
  const keep = useAction({
    send: async (source: string) => {
      const blob = await fetchBlob(source)
      const meta = {
        id: image.id,
        prompt: t('聊天改图'),
        modelId: modelId ?? '',
        size: image.size,
        mime: blob.type || image.mime,
        createdAt,
      }
      // Without a user the result is false, which counts as not stored and not as a failure.
      return user !== null && saveLocalImages(user.id, [{ meta, blob }])
    },
    // A false result leaves the button usable, so storing can be tried again.
    onDone: isStored => {
      setIsKept(isStored)
      toast(t(isStored ? '已存入本机作品库' : '本机作品库暂不可用（隐私模式或空间已满）'))
    },
    onFail: () => {
      toast(t('存入失败，请重试'))
      return true
    },
  })
  // One action at a time: either one disables both buttons.
  const isBusy = save.busy || keep.busy

  if (failed) {
    return (
      <div className="qc-genimage is-lost" role="img" aria-label={t('图片已失效')}>
        <ImageOff size={20} className="qc-icon" />
        {t('图片已失效')}
      </div>
    )
  }
  // Also decides how the picture loads: with a known size the place has its height and loading can
  // wait.
  const room = roomFor(image.size)
  return (
    <figure className="qc-genimage">
      <div className="qc-genimage-place" style={room ?? (src ? undefined : USUAL_ROOM)}>
        {src ? (
          // Unseen, it would have no height until somebody comes near.
          <img src={src} alt={t('改图结果')} loading={room ? 'lazy' : 'eager'} />
        ) : (
          <Skeleton height="100%" radius={12} />
        )}
      </div>
      <figcaption>
        <Button small variant="ghost" disabled={isBusy || !src} onClick={() => src && save.run(src)}>
          <Download size={15} className="qc-icon" />
          {t('保存')}
        </Button>
        <Button
          small
          variant="ghost"
          disabled={isBusy || isKept || !user || !src}
          onClick={() => src && keep.run(src)}
        >
          {isKept ? (
            <Check size={15} className="qc-icon" />
          ) : (
            <HardDriveDownload size={15} className="qc-icon" />
          )}
          {t(isKept ? '已入库' : '存本机')}
        </Button>
      </figcaption>
    </figure>
  )
}
