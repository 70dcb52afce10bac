import { type ReactNode, type Ref, useState } from 'react'
import type { GalleryImage } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import type { LocalImageMeta } from '../../core/storage/imageLibrary'
import { useKept } from '../../shell/kit/data/useKept'
import { useLatest } from '../../shell/kit/data/useLatest'
import { ListFoot, Loaded, Skeleton, StateBlock, TermHint } from '../../shell/kit/ui'
import { ConversationPickerSheet } from '../shared/ConversationPickerSheet'
import { CardGrid, LOT_SIZE } from './CardGrid'
import {
  type ArmPlace,
  armKey,
  type DeleteState,
  type ImageCardActions,
  LocalImageCard,
  RelayImageCard,
} from './ImageCard'
import { LocalImageViewer, RelayImageViewer } from './ImageViewers'
import './imageCard.css'
import './imageWorks.css'
import { SaveNotices } from './SaveNotices'
import { TwoStepDeleteButton } from './TwoStepDeleteButton'
import type { ImageWorks } from './useImageWorks'
import { useSendToChat } from './useSendToChat'

interface ImageWorksSectionProps {
  readonly works: ImageWorks
  /** What is being made; the latest results wait behind it. */
  readonly progress: ReactNode
  readonly isGenerating: boolean
  readonly onEdit: (src: string) => void
  readonly relayHeading: Ref<HTMLHeadingElement>
  readonly section: Ref<HTMLElement>
}

/** The right half of the studio: what has just been made, what this device keeps, what the backend still has. */
export function ImageWorksSection({
  works,
  progress,
  isGenerating,
  onEdit,
  relayHeading,
  section,
}: ImageWorksSectionProps) {
  const { t } = useI18n()
  const { choose, picker } = useSendToChat()
  const [openRelay, setOpenRelay] = useState<Opened<GalleryImage> | null>(null)
  const [openLocal, setOpenLocal] = useState<Opened<LocalImageMeta> | null>(null)
  const latest = useLatest({ works, onEdit })
  // Made once: cards are drawn again only when something of their own changes.
  const [actions] = useState<ImageCardActions>(() => ({
    edit: src => latest.current.onEdit(src),
    send: choose,
    sync: id => latest.current.works.sync.run(id),
    keep: image => latest.current.works.keep.run(image),
    arm: key => latest.current.works.arm(key),
    removeFromCloud: id => latest.current.works.removeFromCloud.run(id),
    deleteLocal: id => latest.current.works.deleteLocal.run(id),
    openRelay: image => setOpenRelay({ work: image, isOpen: true }),
    openLocal: record => setOpenLocal({ work: record, isOpen: true }),
  }))

  const { armed, sync, removeFromCloud, deleteLocal, keep, localById, pasted, now } = works
  const deletingId = removeFromCloud.busyTarget ?? deleteLocal.busyTarget
  const deleteState = (place: ArmPlace, id: string) => {
    const isArmed = armed === armKey(place, id)
    const isDeleting = isArmed && deletingId === id
    return { armed: isArmed, deleting: isDeleting, deleteBusy: deletingId !== null && !isDeleting }
  }
  const shownForm = ({ id }: GalleryImage) => ({
    now,
    pasted: pasted.get(id),
    isFinishedHere: localById.get(id)?.finalized === true,
  })
  const relayCard = (image: GalleryImage, index: number, isResult: boolean) => (
    <RelayImageCard
      key={image.id}
      image={image}
      index={index}
      actions={actions}
      isResult={isResult}
      isKept={localById.has(image.id)}
      keeping={keep.busyTarget === image.id}
      keepBusy={keep.busyTarget !== null}
      syncing={sync.busyTarget === image.id}
      syncBusy={sync.busyTarget !== null || works.isBeingSaved(image.id)}
      {...shownForm(image)}
      {...deleteState(isResult ? 'result' : 'cloud', image.id)}
    />
  )
  const closeViewers = () => {
    setOpenRelay(closed)
    setOpenLocal(closed)
    works.arm(null)
  }

  return (
    <section ref={section} className="qc-imgside">
      {progress}
      <SaveNotices works={works} />
      {!isGenerating && works.current.length > 0 && (
        <>
          <h2 className="qc-section-title">{t('本次生成结果')}</h2>
          {/* biome-ignore lint/a11y/useSemanticElements: its cards are those of the grids below */}
          <div className="qc-imgworks is-results" role="list" aria-label={t('本次生成结果')}>
            {works.current.map((image, index) => relayCard(image, index, true))}
          </div>
        </>
      )}

      <LocalWorks works={works}>
        {(record, index) => (
          <LocalImageCard
            key={record.id}
            record={record}
            index={index}
            actions={actions}
            {...deleteState('local', record.id)}
          />
        )}
      </LocalWorks>

      <h2 className="qc-section-title" ref={relayHeading}>
        {t('云端中转箱')}
        <TermHint
          text={t(
            '生成的图先落在服务器「暂存区」（只有本设备能看，24 小时后清掉）。点「同步」就搬进中转箱，手机/平板都能下载，72 小时后自动删除——所以喜欢的图记得存到本机。服务器上只留一条不含画面和描述的消费记录。',
          )}
        />
      </h2>
      <p className="qc-hint">
        {t(
          '刚生成的图只有这台设备看得到，24 小时内点「同步」可以存进账号；同步后 3 天内换手机、平板都能下载。',
        )}
      </p>
      <RelayList works={works}>
        {works.relayImages.map((image, index) => relayCard(image, index, false))}
      </RelayList>

      {openRelay && (
        <RelayImageViewer
          {...shownForm(openRelay.work)}
          image={works.relayImages.find(({ id }) => id === openRelay.work.id) ?? openRelay.work}
          open={openRelay.isOpen && !works.isRemoved(openRelay.work.id)}
          onClose={closeViewers}
          remove={
            <TwoStepDeleteButton
              {...viewerDelete(deleteState('viewer', openRelay.work.id))}
              label="从云端移除"
              confirmLabel="确认移除"
              onArm={() => works.arm(armKey('viewer', openRelay.work.id))}
              onConfirm={() => removeFromCloud.run(openRelay.work.id)}
            />
          }
        />
      )}
      {openLocal && (
        <LocalImageViewer
          record={openLocal.work}
          open={openLocal.isOpen && localById.has(openLocal.work.id)}
          onClose={closeViewers}
          remove={
            <TwoStepDeleteButton
              {...viewerDelete(deleteState('localViewer', openLocal.work.id))}
              label="删除本机"
              onArm={() => works.arm(armKey('localViewer', openLocal.work.id))}
              onConfirm={() => deleteLocal.run(openLocal.work.id)}
            />
          }
        />
      )}
      <ConversationPickerSheet {...picker} />
    </section>
  )
}

/** The work stays while its viewer leaves the screen. */
interface Opened<Work> {
  readonly work: Work
  readonly isOpen: boolean
}
const closed = <Work,>(opened: Opened<Work> | null) => opened && { ...opened, isOpen: false }

const viewerDelete = ({ armed, deleting, deleteBusy }: DeleteState) => ({ armed, deleting, busy: deleteBusy })

interface LocalWorksProps {
  readonly works: ImageWorks
  /** Makes its cards. */
  readonly children: (record: LocalImageMeta, index: number) => ReactNode
}

/** Only its first rows, until more are asked for: below them lies the relay box, whose pictures expire. */
function LocalWorks({ works, children }: LocalWorksProps) {
  const { t } = useI18n()
  const [shownCount, setShownCount] = useKept('localWorks', LOT_SIZE)
  const records = works.local.data
  const { localImages } = works
  // All that is kept here are the latest results, which stand above.
  if (records && records.length > 0 && localImages.length === 0) return null
  // Each time as many again, so that also thousands are soon seen through.
  const showMore = () => setShownCount(count => 2 * count)
  return (
    <>
      <h2 className="qc-section-title">{t('本机作品')}</h2>
      {records === undefined ? (
        <Placeholders label={t('本机作品加载中')} />
      ) : localImages.length === 0 ? (
        <StateBlock title={t('还没有本机作品')} hint={t('生成成功的图会自动存入本设备')} />
      ) : (
        <CardGrid label={t('本机作品列表')}>{localImages.slice(0, shownCount).map(children)}</CardGrid>
      )}
      {localImages.length > shownCount && (
        <ListFoot list={{ foot: { phase: 'more', isWaiting: false }, loadMore: showMore }} />
      )}
    </>
  )
}

interface RelayListProps {
  readonly works: ImageWorks
  /** Its cards. */
  readonly children: readonly ReactNode[]
}

function RelayList({ works, children }: RelayListProps) {
  const { t } = useI18n()
  return (
    <Loaded state={works.relay.first} skeleton={<Placeholders label={t('中转箱加载中')} />}>
      {() => (
        <>
          {children.length === 0 ? (
            <StateBlock
              title={t('中转箱是空的')}
              hint={t('生成的图会在这里短暂暂存，同步后可在其他设备取回')}
            />
          ) : (
            <CardGrid label={t('云端中转箱列表')}>{children}</CardGrid>
          )}
          <ListFoot list={works.relay} end={null} />
        </>
      )}
    </Loaded>
  )
}

function Placeholders({ label }: { label: string }) {
  return (
    <div className="qc-imgworks" role="status" aria-label={label}>
      <Skeleton height={190} radius="var(--radius-card)" />
      <Skeleton height={190} radius="var(--radius-card)" />
    </div>
  )
}
