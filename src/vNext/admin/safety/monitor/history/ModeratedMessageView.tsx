import { memo, useRef } from 'react'
import { LazyMarkdown, prepareMarkdown } from '../../../../chat/LazyMarkdown'
import type { ModeratedImage, ModeratedMessage } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../../../shell/kit/format'
import { Chip, classes, Skeleton } from '../../../../shell/kit/ui'
import { useNearView } from '../../../../shell/kit/ui/table/useNearView'
import { ModerationThumbnail } from '../ModerationThumbnail'

/** Whoever else speaks in a conversation is a tool. */
const ROLE_LABELS = new Map([
  ['user', 'aop.thUser'],
  ['assistant', 'AI'],
  ['system', '系统'],
])

const STATUS_LABELS = new Map([
  ['failed', '失败'],
  ['cancelled', '已取消'],
])

export const ModeratedMessageView = memo(function ModeratedMessageView({
  message,
}: {
  readonly message: ModeratedMessage
}) {
  const { t } = useI18n()
  const block = useRef<HTMLElement>(null)
  const { isNear } = useNearView(block, false)
  const { role, text, images, genImages, files, imageCount, modelId, status } = message
  const isUser = role === 'user'
  const fault = STATUS_LABELS.get(status)
  const lostCount = imageCount - images.length
  // A long conversation may have hundreds, and each is fetched on its own.
  const picture = ({ id }: ModeratedImage) =>
    isNear ? <ModerationThumbnail key={id} imageId={id} /> : <Skeleton key={id} width={56} height={56} />
  return (
    <article ref={block} className={classes('qc-userlog-entry', isUser && 'is-user')}>
      <header>
        <Chip tone={isUser ? 'warn' : 'neutral'}>{t(ROLE_LABELS.get(role) ?? '工具')}</Chip>
        <time>{formatDateTime(message.createdAt)}</time>
        {modelId && <span>{modelId}</span>}
        {fault && <Chip tone="danger">{t(fault)}</Chip>}
      </header>
      {text &&
        (role === 'assistant' && isNear ? (
          <LazyMarkdown content={prepareMarkdown(text)} generating={false} />
        ) : (
          // Far away the plain text is enough: it can be searched.
          <p>{text}</p>
        ))}
      {(imageCount > 0 || files.length > 0 || genImages.length > 0) && (
        <div className="qc-userlog-extras">
          {images.map(picture)}
          {lostCount > 0 && <Chip tone="neutral">{t('图片 ×{n}（旧消息无预览）', { n: lostCount })}</Chip>}
          {files.map((name, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two files may have one name
            <Chip key={index} tone="neutral">
              {name}
            </Chip>
          ))}
          {genImages.map(picture)}
        </div>
      )}
    </article>
  )
})
