import type { ModeratedVideo } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { usePages } from '../../../../shell/kit/data/usePagedList'
import { formatDateTime } from '../../../../shell/kit/format'
import { ListFoot, Loaded, Skeleton, StateBlock } from '../../../../shell/kit/ui'
import { ModerationVideoPlayer } from './ModerationVideoPlayer'
import { VideoStatusChip } from './VideoStatusChip'
import { videoCostOf, videoErrorOf } from './videoJobs'

const PAGE_SIZE = 50

const idOf = ({ id }: ModeratedVideo) => id

/** A user's video jobs, those that were refused at the door included. */
export function VideoHistory({ userId }: { readonly userId: string }) {
  const { t } = useI18n()
  const { admin } = useApi()
  const list = usePages(
    cursor => admin.moderationUserVideos(userId, { limit: PAGE_SIZE, cursor }),
    [admin, userId],
    idOf,
  )
  return (
    <div className="qc-userlog-part">
      <Loaded state={list.first} skeleton={<Skeleton height={240} radius={12} />}>
        {page => (
          <>
            {list.items.length === 0 && (
              <StateBlock
                title={t('该用户没有视频记录')}
                hint={t('近期没有视频生成任务，也没有提交失败的流水')}
              />
            )}
            {list.items.map(job => (
              <VideoJob key={job.id} job={job} />
            ))}
            <ListFoot
              list={list}
              // An older backend answers without a cursor, whether there is more or not.
              end={'nextCursor' in page ? undefined : t('当前服务未返回分页信息，较早记录可能未显示')}
            />
          </>
        )}
      </Loaded>
      <p className="qc-userlog-caption">
        {t(
          '「提交被拒」= 请求没能进入生成队列，用户一分钱没扣；「生成失败」= 任务建立后失败，费用已自动退。成片服务器副本会过期，过期后仅剩提示词。',
        )}
      </p>
    </div>
  )
}

function VideoJob({ job }: { readonly job: ModeratedVideo }) {
  const { t } = useI18n()
  const { createdAt, modelId, seconds, status, prompt, videoId } = job
  const cost = videoCostOf(job)
  const error = videoErrorOf(job)
  return (
    <article className="qc-userlog-entry">
      <header>
        <time>{formatDateTime(createdAt)}</time>
        {modelId && <span>{modelId}</span>}
        {seconds !== null && <span>{t('{n} 秒', { n: seconds })}</span>}
        <VideoStatusChip status={status} />
        {cost && <span>{t(cost)}</span>}
      </header>
      {prompt === null ? (
        <p className="qc-userlog-caption">{t('提示词底账已过期（保留 90 天）')}</p>
      ) : (
        <p>{prompt}</p>
      )}
      {error && <p className="is-danger">{t(error)}</p>}
      {videoId && <ModerationVideoPlayer videoId={videoId} />}
    </article>
  )
}
