import type { ReactNode } from 'react'
import type { GalleryImage } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { type LocalImageMeta, stripMaskEditPrefix } from '../../core/storage/imageLibrary'
import type { RetryableSource } from '../../shell/kit/device/useApiBlobUrl'
import { formatDateTime, formatMoney } from '../../shell/kit/format'
import { Dialog } from '../../shell/kit/ui'
import { ImageFrame } from './ImageFrame'
import { ImageSaveButtons } from './ImageSaveButtons'
import { useLocalImageSource, useShownImageSource } from './imageSources'
import './imageViewer.css'
import { type RelayTtl, relayTtlState } from './retention'

const VIEWER_WIDTH = 520

interface ViewerProps {
  readonly open: boolean
  readonly onClose: () => void
  readonly remove: ReactNode
}

interface ViewerDialogProps extends ViewerProps {
  readonly title: string
  readonly work: Pick<GalleryImage, 'id' | 'prompt' | 'size'>
  readonly source: RetryableSource
  readonly facts: readonly string[]
}

function ViewerDialog({ open, onClose, title, work, source, facts, remove }: ViewerDialogProps) {
  const prompt = stripMaskEditPrefix(work.prompt)
  return (
    <Dialog
      open={open}
      onClose={onClose}
      title={title}
      width={VIEWER_WIDTH}
      footer={
        <>
          <ImageSaveButtons id={work.id} src={source.src} />
          {remove}
        </>
      }
    >
      <div className="qc-imgview">
        <ImageFrame
          size={work.size}
          alt={prompt}
          src={source.src}
          failed={source.failed}
          onRetry={source.retry}
        />
        <p>{prompt}</p>
        <small>{facts.join(' · ')}</small>
      </div>
    </Dialog>
  )
}

const sizeText = (size: string) => size.replace('x', ' × ')

interface RelayImageViewerProps extends ViewerProps {
  readonly image: GalleryImage
  readonly pasted: string | undefined
  readonly isFinishedHere: boolean
  readonly now: number
}

export function RelayImageViewer({ image, pasted, isFinishedHere, now, ...viewer }: RelayImageViewerProps) {
  const { t } = useI18n()
  const source = useShownImageSource(image, { pasted, isFinishedHere, enabled: true })
  const { createdAt, size, costMicrounits } = image
  const kept = keptText(relayTtlState(image, now), t)
  const facts = [formatDateTime(createdAt), sizeText(size), formatMoney(costMicrounits)]
  return (
    <ViewerDialog
      {...viewer}
      title={t('查看图片')}
      work={image}
      source={source}
      facts={kept ? [...facts, kept] : facts}
    />
  )
}

function keptText(ttl: RelayTtl, t: ReturnType<typeof useI18n>['t']): string | null {
  if (ttl.kind === 'synced') return t('已同步，{remain}', { remain: ttl.remain })
  return ttl.kind === 'staged' ? ttl.text : null
}

export function LocalImageViewer({ record, ...viewer }: ViewerProps & { readonly record: LocalImageMeta }) {
  const { t } = useI18n()
  const source = useLocalImageSource(useSession().user?.id, record.id)
  const facts = [formatDateTime(record.createdAt), sizeText(record.size), t('存于本设备')]
  return <ViewerDialog {...viewer} title={t('查看本机作品')} work={record} source={source} facts={facts} />
}
