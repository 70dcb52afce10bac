import { Brush, CloudUpload, HardDriveDownload, MessageCircle } from 'lucide-react'
import { memo, type ReactNode, useRef } from 'react'
import type { GalleryImage } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { type LocalImageMeta, stripMaskEditPrefix } from '../../core/storage/imageLibrary'
import type { RetryableSource } from '../../shell/kit/device/useApiBlobUrl'
import { formatDateTime } from '../../shell/kit/format'
import { useNearView } from '../../shell/kit/ui/table/useNearView'
import { CopyPromptButton } from '../shared/CopyPromptButton'
import { ImageFrame } from './ImageFrame'
import { ImageSaveButtons } from './ImageSaveButtons'
import './imageCard.css'
import { useLocalImageSource, useShownImageSource } from './imageSources'
import { type RelayTtl, relayTtlState } from './retention'
import { TtlBadge } from './TtlBadge'
import { TwoStepDeleteButton } from './TwoStepDeleteButton'
import { WorkButton } from './WorkButton'

/** About a screenful: these are drawn at once. */
const FIRST_CARDS = 8

/** Where a delete button stands: a picture may have several, and only one of the page is armed. */
export type ArmPlace = 'result' | 'cloud' | 'local' | 'viewer' | 'localViewer'
export const armKey = (place: ArmPlace, id: string): string => `${place}:${id}`

/** What the page does with a picture. The same functions for the life of the page. */
export interface ImageCardActions {
  readonly edit: (src: string) => void
  readonly send: (src: string) => void
  readonly sync: (id: string) => void
  readonly keep: (image: GalleryImage) => void
  readonly arm: (key: string) => void
  readonly removeFromCloud: (id: string) => void
  readonly deleteLocal: (id: string) => void
  readonly openRelay: (image: GalleryImage) => void
  readonly openLocal: (record: LocalImageMeta) => void
}

export interface DeleteState {
  readonly armed: boolean
  readonly deleting: boolean
  readonly deleteBusy: boolean
}

interface CardProps extends DeleteState {
  readonly actions: ImageCardActions
  /** Its place in the list; the first ones are drawn at once. */
  readonly index: number
}

/** Out of sight only its place is there. */
function placeOf(near: ReturnType<typeof useNearView>) {
  if (near.isNear) return { className: 'qc-imgwork', role: 'listitem' }
  return { className: 'qc-imgwork is-far', role: 'listitem', style: { minHeight: near.height ?? undefined } }
}

interface CardBodyProps {
  readonly work: Pick<GalleryImage, 'id' | 'prompt' | 'size' | 'createdAt'>
  readonly source: RetryableSource
  readonly actions: ImageCardActions
  readonly badge?: ReactNode
  readonly onOpen?: () => void
  /** Between sending and saving. */
  readonly children?: ReactNode
  readonly remove: ReactNode
}

function CardBody({ work, source, actions, badge, onOpen, children, remove }: CardBodyProps) {
  const prompt = stripMaskEditPrefix(work.prompt)
  const { src, failed, retry } = source
  return (
    <>
      <ImageFrame
        size={work.size}
        alt={prompt}
        src={src}
        failed={failed}
        onRetry={retry}
        {...(onOpen && { onOpen })}
      />
      <div className="qc-imgwork-text">
        <p title={prompt}>{prompt}</p>
        <small>
          <time dateTime={work.createdAt}>{formatDateTime(work.createdAt)}</time>
          {badge}
        </small>
      </div>
      <div className="qc-imgwork-tools">
        <WorkButton
          label="改这张"
          icon={<Brush size={15} className="qc-icon" />}
          disabled={!src}
          onClick={() => src && actions.edit(src)}
        />
        <WorkButton
          label="发送到对话"
          icon={<MessageCircle size={15} className="qc-icon" />}
          disabled={!src}
          onClick={() => src && actions.send(src)}
        />
        {children}
        <ImageSaveButtons id={work.id} src={src} />
        <CopyPromptButton prompt={prompt} />
        {remove}
      </div>
    </>
  )
}

interface SyncState {
  readonly syncing: boolean
  readonly syncBusy: boolean
}

function SyncButton({ id, ttl, syncing, syncBusy, onSync }: SyncState & SyncButtonProps) {
  if (ttl.kind !== 'staged') return null
  return (
    <WorkButton
      label="同步"
      icon={<CloudUpload size={15} className="qc-icon" />}
      running={syncing}
      disabled={syncBusy}
      onClick={() => onSync(id)}
    />
  )
}

interface SyncButtonProps {
  readonly id: string
  readonly ttl: RelayTtl
  readonly onSync: (id: string) => void
}

interface RelayCardProps extends CardProps, SyncState {
  readonly image: GalleryImage
  readonly now: number
  readonly pasted: string | undefined
  readonly isFinishedHere: boolean
  /** Among the latest results: large, and not opened. */
  readonly isResult?: boolean
  readonly isKept: boolean
  readonly keeping: boolean
  readonly keepBusy: boolean
}

/** A picture that the backend still keeps. */
export const RelayImageCard = memo(function RelayImageCard({
  image,
  now,
  pasted,
  isFinishedHere,
  isResult = false,
  isKept,
  keeping,
  keepBusy,
  actions,
  index,
  ...state
}: RelayCardProps) {
  const element = useRef<HTMLElement>(null)
  // The relay box stands below the works of the device, often far out of sight.
  const near = useNearView(element, isResult)
  const source = useShownImageSource(image, { pasted, isFinishedHere, enabled: near.isNear })
  // Told anew in another language.
  useI18n()
  const ttl = relayTtlState(image, now)
  const place = isResult ? 'result' : 'cloud'
  return (
    <article ref={element} {...placeOf(near)}>
      {near.isNear && (
        <CardBody
          work={image}
          source={source}
          actions={actions}
          badge={<TtlBadge ttl={ttl} />}
          {...(!isResult && { onOpen: () => actions.openRelay(image) })}
          remove={
            <TwoStepDeleteButton
              armed={state.armed}
              deleting={state.deleting}
              busy={state.deleteBusy}
              label="从云端移除"
              confirmLabel="确认移除"
              onArm={() => actions.arm(armKey(place, image.id))}
              onConfirm={() => actions.removeFromCloud(image.id)}
            />
          }
        >
          <SyncButton
            id={image.id}
            ttl={ttl}
            syncing={state.syncing}
            syncBusy={state.syncBusy}
            onSync={actions.sync}
          />
          {!isResult && !isKept && (
            <WorkButton
              label="存到本机"
              icon={<HardDriveDownload size={15} className="qc-icon" />}
              running={keeping}
              disabled={keepBusy}
              onClick={() => actions.keep(image)}
            />
          )}
        </CardBody>
      )}
    </article>
  )
})

interface LocalCardProps extends CardProps {
  readonly record: LocalImageMeta
}

/** A picture of this device's works library. */
export const LocalImageCard = memo(function LocalImageCard({
  record,
  actions,
  index,
  ...state
}: LocalCardProps) {
  const element = useRef<HTMLElement>(null)
  const userId = useSession().user?.id
  const near = useNearView(element, index < FIRST_CARDS)
  const source = useLocalImageSource(userId, record.id, { enabled: near.isNear })
  return (
    <article ref={element} {...placeOf(near)}>
      {near.isNear && (
        <CardBody
          work={record}
          source={source}
          actions={actions}
          onOpen={() => actions.openLocal(record)}
          remove={
            <TwoStepDeleteButton
              armed={state.armed}
              deleting={state.deleting}
              busy={state.deleteBusy}
              label="删除本机"
              onArm={() => actions.arm(armKey('local', record.id))}
              onConfirm={() => actions.deleteLocal(record.id)}
            />
          }
        />
      )}
    </article>
  )
})
