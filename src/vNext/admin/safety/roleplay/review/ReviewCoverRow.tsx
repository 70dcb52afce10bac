import type { CardReview, ReviewFinding } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { translate } from '../../../../core/i18n/translate'
import { useRoleplayMedia } from '../../../../roleplay/roleplayMedia'

interface ReviewCoverRowProps {
  readonly cardId: string
  readonly url: string
  readonly review: CardReview | null
}

/** The cover that the author uploaded, and what the machine said about it. */
export function ReviewCoverRow({ cardId, url, review }: ReviewCoverRowProps) {
  const { t } = useI18n()
  const { src } = useRoleplayMedia(cardId, 'portrait', url, { admin: true })
  const reviewed = review?.fields.find(({ field }) => field === 'portrait')
  const list = (reviewed?.findings ?? []).map(findingText).join(t('、'))
  const look = reviewed && (reviewed.action === 'block' ? 'is-block' : 'is-flag')
  return (
    <div className="qc-review-cover">
      {src ? <img src={src} alt={t('自传封面')} /> : <i />}
      <p>
        <b>{t('自传封面')}</b>
        <span className={look}>{list ? t('封面机审：{list}', { list }) : t('封面机审通过')}</span>
      </p>
    </div>
  )
}

const findingText = ({ category, term }: ReviewFinding): string =>
  term && term !== category
    ? translate('{name}（{note}）', { name: translate(category), note: term })
    : translate(category)
