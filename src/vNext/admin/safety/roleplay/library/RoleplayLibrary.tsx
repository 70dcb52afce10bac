import { Plus } from 'lucide-react'
import { useState } from 'react'
import type { AdminRoleCard, RoleCardType } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useKept } from '../../../../shell/kit/data/useKept'
import { Button, SegmentedControl } from '../../../../shell/kit/ui'
import { RoleplayCardEditor } from '../editor/RoleplayCardEditor'
import { RoleplayLoreDialog } from '../editor/RoleplayLoreDialog'
import { CardShelf } from './CardShelf'
import { NO_CARD_FILTER } from './cardFilter'
import { ScriptImport } from './ScriptImport'
import './library.css'

interface RoleplayLibraryProps {
  /** The name under which the page remembers how the list was left. */
  readonly keep: string
}

/** Every character and script there is, of the house and of its users. */
export function RoleplayLibrary({ keep }: RoleplayLibraryProps) {
  const { t } = useI18n()
  const [type, setType] = useKept<RoleCardType>(`${keep} type`, 'character')
  const [filter, setFilter] = useKept(`${keep} filter`, NO_CARD_FILTER)
  const [refresh, setRefresh] = useState(0)
  /** `card` is null for a new one. */
  const [editing, setEditing] = useState<{ readonly card: AdminRoleCard | null } | null>(null)
  const [loreOf, setLoreOf] = useState<AdminRoleCard | null>(null)
  const reload = () => setRefresh(count => count + 1)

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
        <Button variant="primary" small onClick={() => setEditing({ card: null })}>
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
        onEdit={card => setEditing({ card })}
        onLore={setLoreOf}
      />
      {editing && (
        <RoleplayCardEditor
          card={editing.card}
          type={editing.card?.type ?? type}
          onClose={() => setEditing(null)}
          onSaved={() => {
            setEditing(null)
            reload()
          }}
        />
      )}
      {loreOf && <RoleplayLoreDialog card={loreOf} onClose={() => setLoreOf(null)} />}
    </>
  )
}
