import type { Conversation } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { usePages } from '../../shell/kit/data/usePagedList'
import { ErrorState, ListFoot, StateBlock } from '../../shell/kit/ui'
import { useRoleplayCard } from '../roleplayCard'
import { useRoleplayMedia } from '../roleplayMedia'
import { ScriptBookCover } from '../tavern/ScriptCover'
import { useComesNear } from './nearView'
import { HallSpinner } from './RoleplayPageFrame'
import { previewLine } from './resumable'
import './sessions.css'
import { useResumeRoleplay } from './useStartRoleplay'

const PAGE_SIZE = 50

/** Every story that the user has begun, divinations included. */
export function RoleplaySessionsList() {
  const { t } = useI18n()
  const api = useApi()
  const resume = useResumeRoleplay()
  const list = usePages(
    cursor => api.conversations.list({ kind: 'roleplay', limit: PAGE_SIZE, cursor }),
    [api],
    conversation => conversation.id,
  )
  const { first } = list
  if (!first.data) {
    return first.status === 'error' ? (
      <ErrorState error={first.error} onRetry={first.reload} />
    ) : (
      <HallSpinner />
    )
  }
  const stories = list.items.filter(({ kind }) => kind === 'roleplay')
  if (stories.length === 0) {
    return <StateBlock title={t('还没有角色会话')} hint={t('去广场挑一个角色开始对话吧')} />
  }
  return (
    <>
      <div className="rp-sessions">
        {stories.map(story => (
          <Story key={story.id} story={story} onOpen={resume} />
        ))}
      </div>
      <ListFoot list={list} end={null} />
    </>
  )
}

interface StoryProps {
  readonly story: Conversation
  readonly onOpen: (story: Conversation) => void
}

function Story({ story, onOpen }: StoryProps) {
  const { t } = useI18n()
  const [ref, isNear] = useComesNear()
  const preview = previewLine(story.lastMessagePreview)
  return (
    <button ref={ref} type="button" className="rp-session" onClick={() => onOpen(story)}>
      {isNear ? <Thumbnail story={story} /> : <i />}
      <span>
        <b className="qc-ellipsis">{story.title}</b>
        {preview && <small className="qc-ellipsis">{preview}</small>}
      </span>
      <em>{t('继续')}</em>
    </button>
  )
}

/** The face or the book of the story; its first letter until the card is known. */
function Thumbnail({ story }: { readonly story: Conversation }) {
  const card = useRoleplayCard(story)
  const { src } = useRoleplayMedia(
    card?.id ?? '',
    card?.avatarUrl ? 'avatar' : 'portrait',
    card?.avatarUrl || card?.portraitUrl,
  )
  if (card?.type === 'script') return <ScriptBookCover card={card} className="is-mini" />
  return src ? <img src={src} alt="" /> : <i>{[...story.title][0]}</i>
}
