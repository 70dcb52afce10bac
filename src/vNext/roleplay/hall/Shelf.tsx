import { LayoutGrid, List } from 'lucide-react'
import { useMemo } from 'react'
import type { RoleCard } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useKept } from '../../shell/kit/data/useKept'
import { Button, SegmentedControl, StateBlock, TabLine } from '../../shell/kit/ui'
import { ScriptCoverCard, ScriptRow } from './ScriptCards'
import './shelf.css'
import { ALL_CATEGORY, FAVORITES_TAB } from './shelfCategories'
import { filterShelf, shelfTabs } from './shelfFilter'
import { useProgressiveList } from './useProgressiveList'
import { useShelfLayout } from './useShelfLayout'

const LAYOUTS = [
  { value: 'grid', name: '封面墙', icon: <LayoutGrid size={15} className="qc-icon" /> },
  { value: 'list', name: '列表', icon: <List size={15} className="qc-icon" /> },
] as const

interface ShelfProps {
  readonly scripts: readonly RoleCard[]
  readonly query: string
  /** The search has found scripts that stand above the shelf. */
  readonly hasOtherFinds: boolean
  readonly onOpen: (cardId: string) => void
  readonly onFav: (card: RoleCard) => void
}

/** The scripts by category, as covers or as rows. */
export function Shelf({ scripts, query, hasOtherFinds, onOpen, onFav }: ShelfProps) {
  const { t } = useI18n()
  const [layout, setLayout] = useShelfLayout()
  const [chosen, choose] = useKept('category', ALL_CATEGORY)
  const tabs = useMemo(() => shelfTabs(scripts), [scripts])
  // The choice itself stays: it holds again as soon as its tab is back.
  const category = tabs.some(({ key }) => key === chosen) ? chosen : ALL_CATEGORY
  const found = useMemo(() => filterShelf(scripts, category, query), [scripts, category, query])
  const list = useProgressiveList(found, [category, query, layout].join('\0'))
  const Item = layout === 'grid' ? ScriptCoverCard : ScriptRow

  return (
    <>
      {scripts.length > 0 && (
        <TabLine
          className="shelf-tabs"
          label={t('剧本分类')}
          options={tabs.map(({ key, count }) => ({
            value: key,
            label: t(key === FAVORITES_TAB ? '收藏' : key),
            mark: <small>{count}</small>,
          }))}
          value={category}
          onChange={choose}
        />
      )}
      {found.length === 0 && !hasOtherFinds && (
        <EmptyShelf isSearched={query !== ''} isFiltered={category !== ALL_CATEGORY} />
      )}
      {found.length > 0 && (
        <>
          <h2 className="qc-section-title shelf-title">
            {t('架上剧本')}
            <span className="rp-count">{t('{n} 本', { n: found.length })}</span>
            <SegmentedControl
              iconsOnly
              label={t('切换视图')}
              options={LAYOUTS.map(({ value, name, icon }) => ({ value, label: t(name), icon }))}
              value={layout}
              onChange={setLayout}
            />
          </h2>
          <div className={layout === 'grid' ? 'shelf' : 'shelf-rows'}>
            {list.visible.map(script => (
              <Item key={script.id} script={script} onOpen={onOpen} onFav={onFav} />
            ))}
          </div>
          {list.hasMore && (
            <Button ref={list.sentinelRef} className="shelf-more" variant="ghost" onClick={list.loadMore}>
              {t('加载更多')}
            </Button>
          )}
        </>
      )}
    </>
  )
}

function EmptyShelf({
  isSearched,
  isFiltered,
}: {
  readonly isSearched: boolean
  readonly isFiltered: boolean
}) {
  const { t } = useI18n()
  if (isSearched) return <StateBlock title={t('没搜到这个剧本')} hint={t('换个关键词试试')} />
  if (isFiltered) return <StateBlock title={t('这一类下还没有剧本')} hint={t('点「全部」看整架')} />
  return <StateBlock title={t('书架还空着')} hint={t('官方剧本上架后会出现在这里')} />
}
