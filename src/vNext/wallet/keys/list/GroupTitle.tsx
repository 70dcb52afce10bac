import type { ApiKey } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { groupMultiplierText } from '../keySummaries'

interface GroupTitleProps {
  readonly group: NonNullable<ApiKey['modelGroup']>
}

/** A name of any length, cut off before the multiplier is: that is what the group costs. */
export function GroupTitle({ group: { name, multiplierMicros } }: GroupTitleProps) {
  const { t } = useI18n()
  return (
    <>
      <span className="qc-keygroup" title={t(name)}>
        {t(name)}
      </span>{' '}
      {groupMultiplierText(multiplierMicros)}
    </>
  )
}
