import { Search, Upload } from 'lucide-react'
import { useMemo, useState } from 'react'
import type { OwnerRoleCard } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useUnfinished } from '../../shell/kit/data/drafts'
import { useDebouncedValue } from '../../shell/kit/data/useDebouncedValue'
import { ErrorState, IconButton } from '../../shell/kit/ui'
import { useSheetAbout } from '../../shell/kit/ui/modal/useSheetAbout'
import { SCRIPT_EDITOR } from '../own/editors'
import { MyScriptsSection } from '../own/MyScriptsSection'
import { OpenWorldBook } from './OpenWorldBook'
import { ScriptUploadSheet } from './ownParts'
import { ResumeRoleplayCard } from './ResumeRoleplayCard'
import { RoleCardDetailSheet } from './RoleCardDetailSheet'
import { HallSpinner } from './RoleplayPageFrame'
import { RoleplaySpaceHeader } from './RoleplaySpaceHeader'
import { findResumableRoleplay } from './resumable'
import { ScriptSearch } from './ScriptSearch'
import { Shelf } from './Shelf'
import { ALL_CATEGORY } from './shelfCategories'
import { filterShelf } from './shelfFilter'
import type { SpaceProps } from './space'
import { useCardFavorites } from './useCardFavorites'
import { useGuardedAction } from './useGuardedAction'
import { useResumeRoleplay } from './useStartRoleplay'
import { useTogether } from './useTogether'

const SEARCH_PAUSE_MS = 200

/** The hall of scripts: a shelf to stroll along, and what the user wrote. */
export function ScriptHall({ gate, lists, attested, onNeedAttest, onAttested, space, onSpace }: SpaceProps) {
  const { plaza, mine, stories } = lists
  const { t } = useI18n()
  const guard = useGuardedAction(attested, onNeedAttest)
  const resume = useResumeRoleplay()
  const { merge, toggle } = useCardFavorites()
  const [isSearching, setIsSearching] = useState(false)
  const [search, setSearch] = useState('')
  const query = useDebouncedValue(search, SEARCH_PAUSE_MS).trim()
  const [selectedId, select] = useState<string | null>(null)
  const upload = useSheetAbout<{ readonly card: OwnerRoleCard | null }>()
  const worldBook = useSheetAbout<OwnerRoleCard>()

  useUnfinished(
    SCRIPT_EDITOR,
    attested && gate.ugcUploadEnabled ? mine.data : undefined,
    ({ id }) => id,
    card => upload.isOpen || upload.show({ card }),
    true,
  )
  const scripts = useMemo(() => merge(plaza.data ?? []), [merge, plaza.data])
  // Those that tell fortunes stand in the metaphysics hall.
  const shelf = useMemo(() => scripts.filter(({ divinationKind }) => !divinationKind), [scripts])
  const ownFound = query === '' ? mine.data : filterShelf(mine.data ?? [], ALL_CATEGORY, query)
  const resumable = findResumableRoleplay(stories.data, shelf)
  const isShown = useTogether(plaza, mine, stories)
  const selected = [...scripts, ...merge(mine.data ?? [])].find(({ id }) => id === selectedId)

  const isSearchShown = isSearching || search !== ''
  const closeSearch = () => {
    setIsSearching(false)
    setSearch('')
  }

  return (
    <>
      <RoleplaySpaceHeader
        gate={gate}
        space={space}
        onSpace={onSpace}
        actions={
          <>
            <IconButton
              label={t('搜索剧本')}
              aria-pressed={isSearchShown}
              onClick={() => setIsSearching(!isSearching)}
            >
              <Search size={19} className="qc-icon" />
            </IconButton>
            {gate.ugcUploadEnabled && (
              <IconButton label={t('传剧本')} onClick={() => guard(() => upload.show({ card: null }))}>
                <Upload size={19} className="qc-icon" />
              </IconButton>
            )}
          </>
        }
      />
      {isSearchShown && <ScriptSearch value={search} onChange={setSearch} onClose={closeSearch} />}
      {isShown && resumable && <ResumeRoleplayCard {...resumable} onOpen={resume} />}
      {isShown && gate.ugcUploadEnabled && (
        // Above the shelf, which grows whenever one comes near its end.
        <MyScriptsSection
          state={mine}
          found={ownFound}
          gate={gate}
          onOpen={select}
          onEdit={card => guard(() => upload.show({ card }))}
          onLore={card => guard(() => worldBook.show(card))}
        />
      )}
      {isShown && plaza.data && (
        <Shelf
          scripts={shelf}
          query={query}
          hasOtherFinds={query !== '' && ownFound?.length !== 0}
          onOpen={select}
          onFav={toggle}
        />
      )}
      {!isShown && <HallSpinner />}
      {isShown && !plaza.data && plaza.status === 'error' && (
        <ErrorState error={plaza.error} onRetry={plaza.reload} />
      )}

      {selected && (
        <RoleCardDetailSheet
          key={selected.id}
          card={selected}
          gate={gate}
          onClose={() => select(null)}
          onStartGuard={guard}
          onAttested={attested ? undefined : onAttested}
          onToggleFavorite={toggle}
        />
      )}
      {upload.subject && (
        <ScriptUploadSheet
          key={upload.visit}
          open={upload.isOpen}
          card={upload.subject.card}
          onClose={upload.close}
          onSaved={() => {
            upload.close()
            mine.reload()
          }}
        />
      )}
      <OpenWorldBook sheet={worldBook} cards={attested ? mine.data : undefined} onChanged={mine.reload} />
    </>
  )
}
