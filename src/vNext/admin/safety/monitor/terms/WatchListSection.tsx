import { Eye } from 'lucide-react'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { Button, Skeleton } from '../../../../shell/kit/ui'
import { TermCountLink } from './TermCountLink'
import type { TermLists } from './useTermLists'
import './watchList.css'

/** The lists whose hits are let through and only marked. */
export function WatchListSection({ terms }: { readonly terms: TermLists }) {
  const { t } = useI18n()
  const { lists, error } = terms
  return (
    <section>
      <h3>
        <Eye size={15} className="qc-icon" />
        {t('观察词库')}
      </h3>
      <p>{t('命中观察词条的请求照常放行，只在下方底账标黄供人工盯；词条同样可点开编辑。')}</p>
      {lists && (
        <ul className="is-watched">
          {lists
            .filter(({ action }) => action === 'flag')
            .map(list => (
              <li key={list.category}>
                <span>{t(list.category)}</span>
                <TermCountLink
                  category={list.category}
                  detail={list}
                  termCount={list.termCount}
                  onEdit={terms.edit}
                />
              </li>
            ))}
        </ul>
      )}
      {!lists && !error && <Skeleton height={22} width="70%" style={{ marginTop: 12 }} />}
      {!lists && error && (
        <div className="qc-watch-failed" role="alert">
          {t('词条清单加载失败：{message}', { message: error.message })}
          <Button small variant="ghost" onClick={terms.reload}>
            {t('重试')}
          </Button>
        </div>
      )}
    </section>
  )
}
