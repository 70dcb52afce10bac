import { memo } from 'react'
import type { AdminModel } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, Checkbox } from '../../../shell/kit/ui'
import { RowLots } from '../../../shell/kit/ui/table/RowLots'

const ROW_HEIGHT = 38
const wordsOf = ({ displayName, id }: AdminModel) => `${displayName}\n${id}`

interface MemberPickerProps {
  /** Every model of the shelf. */
  readonly models: readonly AdminModel[]
  readonly members: readonly string[]
  readonly onToggle: (id: string, isMember: boolean) => void
  readonly onSetAll: (ids: readonly string[]) => void
}

/** Drawn anew only when the choice changes: the shelf may hold a thousand models. */
export const MemberPicker = memo(function MemberPicker({
  models,
  members,
  onToggle,
  onSetAll,
}: MemberPickerProps) {
  const { t } = useI18n()
  const chosen = new Set(members)
  const others = models.map(({ id }) => id).filter(id => !chosen.has(id))
  return (
    <div className="qc-members">
      <div>
        <Button small variant="ghost" onClick={() => onSetAll([...members, ...others])}>
          {t('全选')}
        </Button>
        <Button small variant="ghost" onClick={() => onSetAll([])}>
          {t('清空')}
        </Button>
      </div>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset does not scroll in all browsers */}
      <div className="qc-admin-checks qc-members-list" role="group" aria-label={t('组内模型')}>
        {models.length === 0 && <p>{t('货架上还没有模型，请先到「模型与价格」上架')}</p>}
        <RowLots
          rows={models}
          guessedRowHeight={ROW_HEIGHT}
          wordsOf={wordsOf}
          draw={lot =>
            lot.map(({ id, displayName }) => (
              <Checkbox key={id} checked={chosen.has(id)} onChange={isMember => onToggle(id, isMember)}>
                <span>{displayName}</span>
                <code>{id}</code>
              </Checkbox>
            ))
          }
        />
      </div>
    </div>
  )
})
