import { useState } from 'react'
import type { OwnerRoleCard } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useUnfinished } from '../../shell/kit/data/drafts'
import { useKept } from '../../shell/kit/data/useKept'
import { ErrorState, StateBlock, TabLine } from '../../shell/kit/ui'
import { useSheetAbout } from '../../shell/kit/ui/modal/useSheetAbout'
import { CHARACTER_EDITOR } from '../own/editors'
import { OpenWorldBook } from './OpenWorldBook'
import { CharacterEditorSheet, MyCharactersPanel } from './ownParts'
import { Plaza } from './Plaza'
import { RoleCardDetailSheet } from './RoleCardDetailSheet'
import { HallSpinner } from './RoleplayPageFrame'
import { RoleplaySessionsList } from './RoleplaySessionsList'
import { RoleplaySpaceHeader } from './RoleplaySpaceHeader'
import { findResumableRoleplay } from './resumable'
import type { SpaceProps } from './space'
import { useCardFavorites } from './useCardFavorites'
import { useGuardedAction } from './useGuardedAction'
import { useResumeRoleplay } from './useStartRoleplay'
import { useTogether } from './useTogether'

const TABS = [
  { value: 'plaza', name: '广场' },
  { value: 'mine', name: '我的角色' },
  { value: 'ongoing', name: '角色会话' },
] as const

type CharacterSpaceTab = (typeof TABS)[number]['value']

/** The hall of characters: the plaza, the user's own ones, and every story begun. */
export function CharacterSpace({
  gate,
  lists,
  attested,
  onNeedAttest,
  onAttested,
  space,
  onSpace,
}: SpaceProps) {
  const { plaza, mine, stories } = lists
  const { t } = useI18n()
  const guard = useGuardedAction(attested, onNeedAttest)
  const resume = useResumeRoleplay()
  const favorites = useCardFavorites()
  const [chosenTab, setTab] = useKept<CharacterSpaceTab>('tab', 'plaza')
  const [selectedId, select] = useState<string | null>(null)
  const editor = useSheetAbout<{ readonly card: OwnerRoleCard | null }>()
  const worldBook = useSheetAbout<OwnerRoleCard>()

  useUnfinished(
    CHARACTER_EDITOR,
    attested && gate.ugcUploadEnabled ? mine.data : undefined,
    ({ id }) => id,
    // Whoever has just opened another form wants that one.
    card => editor.isOpen || editor.show({ card }),
    true,
  )

  const isShown = useTogether(plaza, stories)

  const tabs = TABS.filter(({ value }) => value !== 'mine' || gate.ugcUploadEnabled)
  const tab = tabs.some(({ value }) => value === chosenTab) ? chosenTab : 'plaza'
  const changeTab = (next: CharacterSpaceTab) => {
    setTab(next)
    mine.reload()
  }
  const create = () => guard(() => editor.show({ card: null }))
  const cards = favorites.merge([...(mine.data ?? []), ...(plaza.data ?? [])])
  const selected = cards.find(({ id }) => id === selectedId)

  return (
    <>
      <RoleplaySpaceHeader gate={gate} space={space} onSpace={onSpace} />
      <TabLine
        label={t('角色空间')}
        options={tabs.map(({ value, name }) => ({ value, label: t(name) }))}
        value={tab}
        onChange={changeTab}
      />
      {tab === 'plaza' && !isShown && <HallSpinner />}
      {tab === 'plaza' && isShown && !plaza.data && plaza.status === 'error' && (
        <ErrorState error={plaza.error} onRetry={plaza.reload} />
      )}
      {tab === 'plaza' && isShown && plaza.data?.length === 0 && (
        <StateBlock title={t('角色广场还空着')} hint={t('官方角色上架后会出现在这里')} />
      )}
      {tab === 'plaza' && isShown && plaza.data && plaza.data.length > 0 && (
        <Plaza
          cards={plaza.data}
          resumable={findResumableRoleplay(stories.data, plaza.data)}
          onResume={resume}
          onOpen={select}
          onCreate={gate.ugcUploadEnabled ? create : undefined}
        />
      )}
      {tab === 'mine' && (
        <MyCharactersPanel
          state={mine}
          onCreate={create}
          onEdit={card => guard(() => editor.show({ card }))}
          onLore={card => guard(() => worldBook.show(card))}
          onOpen={card => select(card.id)}
        />
      )}
      {tab === 'ongoing' && <RoleplaySessionsList />}

      {selected && (
        <RoleCardDetailSheet
          key={selected.id}
          card={selected}
          gate={gate}
          onClose={() => select(null)}
          onStartGuard={guard}
          onAttested={attested ? undefined : onAttested}
          onToggleFavorite={favorites.toggle}
        />
      )}
      {editor.subject && (
        <CharacterEditorSheet
          key={editor.visit}
          open={editor.isOpen}
          card={editor.subject.card}
          voices={gate.voices}
          onClose={editor.close}
          onSaved={() => {
            editor.close()
            mine.reload()
          }}
        />
      )}
      <OpenWorldBook sheet={worldBook} cards={attested ? mine.data : undefined} onChanged={mine.reload} />
    </>
  )
}
