import type { OwnerRoleCard, RoleCard, RoleplayStatus } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { ErrorState, StaleDataNotice } from '../../shell/kit/ui'
import { useSheetAbout } from '../../shell/kit/ui/modal/useSheetAbout'
import type { OwnCardsState } from '../hall/useOwnCards'
import { OwnCardRemoval } from './OwnCardRemoval'
import { OwnScriptRow } from './OwnScriptRow'
import './ownCards.css'

interface MyScriptsSectionProps {
  readonly state: OwnCardsState
  /** What a search has left of them. The others are out of the way, with whatever runs in them. */
  readonly found: readonly RoleCard[] | undefined
  readonly gate: Pick<RoleplayStatus, 'ugcPublishEnabled'>
  readonly onOpen: (cardId: string) => void
  readonly onEdit: (card: OwnerRoleCard) => void
  readonly onLore: (card: OwnerRoleCard) => void
}

/** What the user wrote, and how far it has come on its way to the shelf. Absent while there is nothing. */
export function MyScriptsSection({ state, found, gate, onOpen, onEdit, onLore }: MyScriptsSectionProps) {
  const { t } = useI18n()
  const { data, error, reload } = state
  const question = useSheetAbout<OwnerRoleCard>()
  if (data ? data.length === 0 : !error) return null
  return (
    <section className="own-scripts" hidden={found?.length === 0}>
      <h2 className="qc-section-title">{t('我的剧本')}</h2>
      {!data && <ErrorState error={error} onRetry={reload} />}
      <StaleDataNotice state={state} />
      <div className="own-strip">
        {data?.map(script => (
          <OwnScriptRow
            key={script.id}
            hidden={found?.includes(script) === false}
            script={script}
            isLoading={state.status === 'loading'}
            canPublish={gate.ugcPublishEnabled}
            onOpen={onOpen}
            onEdit={onEdit}
            onLore={onLore}
            onRemove={question.show}
            onChanged={reload}
          />
        ))}
      </div>
      <OwnCardRemoval
        question={question}
        title="删除这个剧本？"
        message="「{name}」与它的封面会一并删除，已有会话不受影响。"
        onRemoved={reload}
      />
    </section>
  )
}
