import type { ModerationSettings } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { Switch } from '../../../../shell/kit/ui'
import { TermCountLink } from '../terms/TermCountLink'
import { listOf, type TermLists } from '../terms/useTermLists'

interface HardBlockSectionProps {
  readonly categories: ModerationSettings['blockCategories']
  readonly blocked: readonly string[]
  readonly isBusy: boolean
  readonly onSwitch: (category: string, turnOn: boolean) => void
  readonly terms: TermLists
}

/** The categories that refuse their hits whatever the master switch says. */
export function HardBlockSection({ categories, blocked, isBusy, onSwitch, terms }: HardBlockSectionProps) {
  const { t } = useI18n()
  return (
    <section>
      <h3>{t('分类硬拦')}</h3>
      <p>
        {t(
          '勾选的分类无论总开关是否开启都会拦截；全部不勾即完全跟随总开关。点「n 词条」可查看和编辑该分类的具体词条。',
        )}
      </p>
      <ul>
        {categories.map(({ category, termCount }) => (
          <li key={category}>
            <Switch
              small
              label={t('硬拦「{category}」', { category: t(category) })}
              checked={blocked.includes(category)}
              // Not `disabled`: the focus comes back here from the question.
              aria-disabled={isBusy}
              onChange={turnOn => onSwitch(category, turnOn)}
            />
            <span>{t(category)}</span>
            <TermCountLink
              category={category}
              detail={listOf(terms.lists, { category, action: 'block' })}
              termCount={termCount}
              onEdit={terms.edit}
            />
          </li>
        ))}
      </ul>
    </section>
  )
}
