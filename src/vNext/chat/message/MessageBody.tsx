/*
 * Draws the speaker and the bubble of one message, in the layout that the appearance settings ask
 * for. The bubble shows one of three things: the progress of an image edit, hints while the
 * connection is being made, or the content itself. Content runs from attachments through generated
 * pictures to the text, and the text of an answer goes through Markdown while a question stays
 * plain. Once the first characters of an answer arrive, both kinds of waiting display give way.
 */
import { useMemo } from 'react'
import type { ChatItem } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAppearance } from '../../shell/kit/theme/appearance'
import { Avatar, classes, GenerationProgress } from '../../shell/kit/ui'
import { FileChip } from '../attachments/FileChip'
import { LazyMarkdown } from '../LazyMarkdown'
import { useChat } from '../state/chatState'
import { GeneratedImageView } from './GeneratedImageView'
import { MessageImage } from './MessageImage'
import type { MessageItemProps } from './messageProps'
import { answerMarkdown, startedAtOf } from './messageRules'
import { ThinkingHints } from './ThinkingHints'
import { useBubblePress } from './useBubblePress'

/** Who speaks, and what is said. */
export function MessageBody(props: MessageItemProps) {
  const { chatMode, meta } = useAppearance()
  // Without avatars the name goes too, since it is drawn only in the header below.
  if (!meta.showAvatar) return <Bubble {...props} />
  // Here the avatar stands beside the bubble and no name is shown.
  if (chatMode === 'wechat') {
    return (
      <div className="qc-msg-line">
        <SpeakerAvatar {...props} size={32} />
        <Bubble {...props} />
      </div>
    )
  }
  return (
    <>
      <header className="qc-msg-head">
        <SpeakerAvatar {...props} size={22} />
        <SpeakerName {...props} />
      </header>
      <Bubble {...props} />
    </>
  )
}

function SpeakerAvatar({ item, roleplayPersona, size }: MessageItemProps & { readonly size: number }) {
  const { userAvatar, aiAvatar } = useAppearance()
  const { user } = useSession()
  const isAnswer = item.role === 'assistant'
  const portrait = roleplayPersona?.avatarSrc
  // A persona's portrait takes the place of the assistant's avatar; the user's own is not
  // affected.
  const ownAvatar = portrait ? ({ kind: 'image', value: portrait } as const) : aiAvatar
  return (
    <Avatar
      avatar={isAnswer ? ownAvatar : userAvatar}
      ai={isAnswer}
      fallback={user?.displayName}
      size={size}
    />
  )
}

function SpeakerName({ item, roleplayPersona }: MessageItemProps) {
  const { t } = useI18n()
  const { user } = useSession()
  // An empty name falls back as a missing one does, so the header is never blank.
  const name = item.role === 'assistant' ? roleplayPersona?.name || t('栖川') : user?.displayName || t('我')
  return <span className="qc-ellipsis">{name}</span>
}

function Bubble(props: MessageItemProps) {
  const { item, imageEditRun } = props
  // Handlers for the whole bubble, spread on its outer element, so they stay on it whichever of
  // the three contents is shown.
  const press = useBubblePress(item)
  const isStreaming = item.status === 'streaming'
  // Only an answer that has not begun asks: a turn that starts or ends draws no other message.
  const isWaiting = useChat(({ phase }) => isStreaming && item.content === '' && phase === 'connecting')
  // The order matters: an image edit shows its own progress even while connecting. An empty answer
  // past the connecting phase falls through to the content, which then draws a caret.
  return (
    <div className={classes('qc-bubble', isStreaming && 'is-writing')} {...press}>
      {isStreaming && item.content === '' && imageEditRun ? (
        <EditProgress startedAt={startedAtOf(item)} />
      ) : isWaiting ? (
        <ThinkingHints startedAt={startedAtOf(item)} />
      ) : (
        <BubbleContent {...props} />
      )}
    </div>
  )
}

/**
 * Ordered by rising limit; the last has none, so an edit that takes longer than usual still has a
 * label. The labels are text keys, translated when drawn.
 */
const EDIT_STAGES = [
  { until: 8, label: '正在理解你的修改要求…' },
  { until: 45, label: '正在重新绘制画面…' },
  { until: Number.POSITIVE_INFINITY, label: '正在润色细节…' },
] as const

function EditProgress({ startedAt }: { readonly startedAt: number }) {
  const { t } = useI18n()
  return (
    <GenerationProgress
      startedAtMs={startedAt}
      typicalSeconds={60}
      stages={EDIT_STAGES.map(({ until, label }) => ({ until, label: t(label) }))}
      hint={t('改图通常需要 20~90 秒，请稍候')}
    />
  )
}

function BubbleContent(props: MessageItemProps) {
  const { t } = useI18n()
  const { item } = props
  // Items may lack these fields, and the defaults let them be drawn like empty ones. The note
  // about omitted pictures appears only when no picture is there: with two pictures and one
  // omitted, just the two are shown.
  const { images = [], imagesOmitted = 0, files = [], genImages = [], model, createdAt } = item
  return (
    <>
      {images.length > 0 && <QuestionImages images={images} />}
      {images.length === 0 && imagesOmitted > 0 && (
        <p className="qc-hint">{t('图片 ×{n} · 同步后显示', { n: imagesOmitted })}</p>
      )}
      {files.length > 0 && (
        <div className="qc-msg-files">
          {files.map((file, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the files of a message never change places
            <FileChip key={index} file={file} />
          ))}
        </div>
      )}
      {item.role === 'assistant' &&
        genImages.map(image => (
          <GeneratedImageView key={image.id} image={image} modelId={model} createdAt={createdAt} />
        ))}
      {item.role === 'assistant' ? <AnswerText {...props} /> : item.content && <p>{item.content}</p>}
    </>
  )
}

/**
 * Pictures with an id are left to MessageImage; the others carry their data in the item and are
 * drawn directly.
 */
function QuestionImages({ images }: { readonly images: NonNullable<ChatItem['images']> }) {
  const { t } = useI18n()
  return (
    <div className="qc-msg-images">
      {images.map((image, index) =>
        'id' in image ? (
          <MessageImage key={image.id} image={image} index={index} />
        ) : (
          // biome-ignore lint/suspicious/noArrayIndexKey: the pictures of a message never change places
          <img key={index} src={image.dataUrl} alt={t('图片 {n}', { n: index + 1 })} />
        ),
      )}
    </div>
  )
}

function AnswerText({ item, hideBoardFence = false, hideStoryOptions = false }: MessageItemProps) {
  const { content, status, sources } = item
  const isStreaming = status === 'streaming'
  // The text is worked out again when one of these fields changes, not whenever the item is a new
  // object. A streaming answer changes its content with each addition, so it is recomputed then.
  const text = useMemo(
    () =>
      answerMarkdown({ content, isStreaming, sources }, { board: hideBoardFence, options: hideStoryOptions }),
    [content, isStreaming, sources, hideBoardFence, hideStoryOptions],
  )
  // Tests the text that is left to show, not the raw content, which may hold nothing but hidden
  // parts. A finished answer without text draws nothing.
  if (text === '') return isStreaming && <i className="qc-caret" />
  return <LazyMarkdown content={text} generating={isStreaming} />
}
