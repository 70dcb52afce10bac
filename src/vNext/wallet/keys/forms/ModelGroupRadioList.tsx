import type { ModelGroupList, ModelGroupView } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Chip, Picks } from '../../../shell/kit/ui'
import { groupMultiplierText } from '../keySummaries'

const FOLLOWS_ACCOUNT = ''

interface ModelGroupRadioListProps {
  /** Null where the account has no groups: then there is nothing to choose. */
  readonly groupList: ModelGroupList | null
  readonly value: string | null
  readonly onPick: (groupId: string | null) => void
}

/** The price list that a key is billed by. */
export function ModelGroupRadioList({ groupList, value, onPick }: ModelGroupRadioListProps) {
  const { t } = useI18n()
  if (!groupList) return null
  const priceText = ({ description, multiplierMicros }: ModelGroupView) =>
    (description && t(description)) || (multiplierMicros === 1_000_000 && t('按公开价'))
  return (
    <div className="qc-field">
      <span className="qc-label">{t('分组（这把 Key 用哪份价目表）')}</span>
      <Picks
        label={t('分组')}
        value={value ?? FOLLOWS_ACCOUNT}
        onChange={id => onPick(id === FOLLOWS_ACCOUNT ? null : id)}
        options={[
          {
            value: FOLLOWS_ACCOUNT,
            label: t('跟随账号'),
            hint: t('不指定分组，能用什么模型、什么价格都跟账号走'),
          },
          ...groupList.items.map(group => {
            const badge = groupMultiplierText(group.multiplierMicros)
            return {
              value: group.id,
              label: (
                <>
                  {t(group.name)}
                  {badge && <Chip tone="neutral">{badge}</Chip>}
                </>
              ),
              hint: [t('{n} 个模型', { n: group.models.length }), priceText(group)]
                .filter(Boolean)
                .join(' · '),
            }
          }),
        ]}
      />
    </div>
  )
}
