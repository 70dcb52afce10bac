import type { OwnerRoleCard } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, Loaded, StateBlock } from '../../shell/kit/ui'
import { useSheetAbout } from '../../shell/kit/ui/modal/useSheetAbout'
import { CharacterGridCard } from '../hall/CharacterCards'
import { HallSpinner } from '../hall/RoleplayPageFrame'
import type { OwnCardsState } from '../hall/useOwnCards'
import { OwnCardRemoval } from './OwnCardRemoval'
import './ownCards.css'

interface MyCharactersPanelProps {
  readonly state: OwnCardsState
  readonly onCreate: () => void
  readonly onEdit: (card: OwnerRoleCard) => void
  readonly onLore: (card: OwnerRoleCard) => void
  readonly onOpen: (card: OwnerRoleCard) => void
}

export function MyCharactersPanel({ state, onCreate, onEdit, onLore, onOpen }: MyCharactersPanelProps) {
  const { t } = useI18n()
  const question = useSheetAbout<OwnerRoleCard>()

  return (
    <>
      <div className="own-bar">
        <Button variant="primary" onClick={onCreate}>
          {t('自建角色')}
        </Button>
        <p className="qc-hint">{t('自建角色仅自己可用，保存时会先过机审')}</p>
      </div>
      <Loaded state={state} skeleton={<HallSpinner />}>
        {cards =>
          cards.length === 0 ? (
            <StateBlock title={t('还没有自建角色')} hint={t('点上面的「自建角色」创建一个专属角色')} />
          ) : (
            <div className="rp-guests">
              {cards.map(card => (
                <article key={card.id} className="own-character">
                  <CharacterGridCard card={card} onOpen={() => onOpen(card)} />
                  <div className="own-actions">
                    <Button variant="text" small onClick={() => onEdit(card)}>
                      {t('编辑')}
                    </Button>
                    <Button variant="text" small onClick={() => onLore(card)}>
                      {t('世界书')}
                    </Button>
                    <Button variant="text-danger" small onClick={() => question.show(card)}>
                      {t('删除')}
                    </Button>
                  </div>
                </article>
              ))}
            </div>
          )
        }
      </Loaded>
      <OwnCardRemoval
        question={question}
        title="删除这个角色？"
        message="「{name}」与它的形象会一并删除，已有会话不受影响。"
        onRemoved={state.reload}
      />
    </>
  )
}
