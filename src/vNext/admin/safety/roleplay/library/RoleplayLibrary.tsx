import { Plus } from 'lucide-react'
import { useRef, useState } from 'react'
import type { AdminRoleCard, RoleCardType } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useKept } from '../../../../shell/kit/data/useKept'
import { Button, SegmentedControl } from '../../../../shell/kit/ui'
import { useUnsent } from '../../../shared/useUnsent'
import { RoleplayCardEditor } from '../editor/RoleplayCardEditor'
import { RoleplayLoreDialog } from '../editor/RoleplayLoreDialog'
import { CardShelf } from './CardShelf'
import { NO_CARD_FILTER } from './cardFilter'
import { ScriptImport } from './ScriptImport'
import './library.css'

interface Desk {
  /** What lies over the list; `card` is null for a new one. */
  readonly open:
    | {
        readonly surface: 'editor'
        readonly type: RoleCardType
        readonly card: AdminRoleCard | null
        readonly isNew: boolean
      }
    | { readonly surface: 'lore'; readonly type: RoleCardType; readonly card: AdminRoleCard }
    | null
}

const CLEAR_DESK: Desk = { open: null }

interface RoleplayLibraryProps {
  /** The name under which the page remembers how the list was left. */
  readonly keep: string
}

/** Every character and script there is, of the house and of its users. */
export function RoleplayLibrary({ keep }: RoleplayLibraryProps) {
  const { t } = useI18n()
  // What is written in both dialogs outlives a sign-in that runs out: so must the card that it is about.
  const { form: desk, change: changeDesk } = useUnsent('roleplay-library', CLEAR_DESK)
  const { open } = desk
  const [type, setType] = useKept<RoleCardType>(`${keep} type`, open?.type ?? 'character')
  const [filter, setFilter] = useKept(`${keep} filter`, NO_CARD_FILTER)
  const [refresh, setRefresh] = useState(0)
  const newButton = useRef<HTMLButtonElement>(null)
  const reload = () => setRefresh(count => count + 1)
  const edit = (card: AdminRoleCard | null, isNew = false) =>
    changeDesk({ open: { surface: 'editor', type: card?.type ?? type, card, isNew } })
  const close = () => changeDesk(CLEAR_DESK)

  return (
    <>
      <div className="qc-toolbar">
        <SegmentedControl
          label={t('类型')}
          options={[
            { value: 'character', label: t('arp.characters') },
            { value: 'script', label: t('剧本') },
          ]}
          value={type}
          onChange={setType}
        />
        <i className="qc-spacer" />
        <ScriptImport isOffered={type === 'script'} onImported={reload} />
        <Button ref={newButton} variant="primary" small onClick={() => edit(null)}>
          <Plus size={16} className="qc-icon" />
          {t(type === 'script' ? '新建剧本' : '新建角色')}
        </Button>
      </div>
      <CardShelf
        key={type}
        type={type}
        filter={filter}
        onFilter={change => setFilter(filter => ({ ...filter, ...change }))}
        refresh={refresh}
        keep={`${keep} ${type}`}
        onEdit={card => edit(card)}
        onLore={card => changeDesk({ open: { surface: 'lore', type, card } })}
      />
      {open?.surface === 'editor' && (
        <RoleplayCardEditor
          key={open.card?.id}
          card={open.card}
          isNew={open.isNew}
          type={open.type}
          onCard={card => {
            // The card's next editor gives the focus back to where this one was opened.
            if (!open.card) newButton.current?.focus({ preventScroll: true })
            edit(card, open.isNew || !open.card)
          }}
          onClose={close}
          onSaved={() => {
            close()
            reload()
          }}
        />
      )}
      {open?.surface === 'lore' && <RoleplayLoreDialog card={open.card} onClose={close} />}
    </>
  )
}
