import type { BlocklistCategory } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { Chip } from '../../../../shell/kit/ui'
import './termCount.css'

interface TermCountLinkProps {
  readonly category: string
  /** The list itself; there is nothing to open without it. */
  readonly detail: BlocklistCategory | undefined
  /** Counts until the list is there. */
  readonly termCount: number
  readonly onEdit: (list: BlocklistCategory) => void
}

/** Stands after the name of a category. */
export function TermCountLink({ category, detail, termCount, onEdit }: TermCountLinkProps) {
  const { t } = useI18n()
  return (
    <span className="qc-terms-count">
      <i aria-hidden="true"> · </i>
      {detail ? (
        <button
          type="button"
          aria-label={t('查看/编辑「{category}」的词条', { category: t(category) })}
          title={t('点击查看和编辑词条')}
          onClick={() => onEdit(detail)}
        >
          {t('{n} 词条', { n: detail.termCount })}
        </button>
      ) : (
        t('{n} 词条', { n: termCount })
      )}
      {detail?.customized && <Chip tone="warn">{t('已自定义')}</Chip>}
    </span>
  )
}
