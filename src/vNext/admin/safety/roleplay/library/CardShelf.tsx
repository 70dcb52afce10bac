import { useMemo } from 'react'
import type { AdminRoleCard, RoleCardType } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { ConfirmDialog, type RowAction, StateBlock, useNarrow } from '../../../../shell/kit/ui'
import { AdminTable } from '../../../frame/AdminTable'
import { CardFilterBar } from './CardFilterBar'
import { CARD_CARD_COLUMNS, CARD_TABLE_COLUMNS, TICK_COLUMN } from './cardColumns'
import type { CardFilter } from './cardFilter'
import { cardQuestion } from './cardQuestions'
import { SelectionBar } from './SelectionBar'
import { createSelection, SelectionContext } from './selection'
import { AllTick } from './ticks'
import { idOf, useCardList } from './useCardList'
import { useShelving } from './useShelving'

interface CardShelfProps {
  readonly type: RoleCardType
  readonly filter: CardFilter
  readonly onFilter: (change: Partial<CardFilter>) => void
  /** A change reads the list again. */
  readonly refresh: number
  readonly keep: string
  readonly onEdit: (card: AdminRoleCard) => void
  readonly onLore: (card: AdminRoleCard) => void
}

/** The cards of one type, and what can be done with one of them or with many. */
export function CardShelf({ type, filter, onFilter, refresh, keep, onEdit, onLore }: CardShelfProps) {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  const list = useCardList({ type, filter, refresh, keep })
  const { items, total, first, foot, query } = list
  // biome-ignore lint/correctness/useExhaustiveDependencies: another filter lets the ticked cards go, a reload does not.
  const selection = useMemo(createSelection, [query])
  const shelving = useShelving(list, selection)
  const { asked } = shelving
  const question = asked && cardQuestion(asked.removal, asked.card)
  const hasMore = foot.phase === 'more' || foot.phase === 'loading' || foot.phase === 'failed'

  const actionsOf = (card: AdminRoleCard): readonly RowAction[] => {
    const isPublished = card.status === 'published'
    const turn: RowAction = {
      id: 'status',
      label: t(isPublished ? '下架' : '上架'),
      busy: shelving.turningId === card.id,
      disabled: shelving.turningId !== null,
      onSelect: () => (isPublished ? shelving.ask({ removal: 'hide', card }) : shelving.publish(card)),
    }
    return [
      { label: t('编辑'), onSelect: () => onEdit(card) },
      { label: t('世界书'), onSelect: () => onLore(card) },
      // Users' own characters are theirs alone.
      ...(card.owner === null || card.type === 'script' ? [turn] : []),
      { label: t('删除'), danger: true, onSelect: () => shelving.ask({ removal: 'delete', card }) },
    ]
  }

  return (
    <SelectionContext value={selection}>
      <CardFilterBar
        filter={filter}
        onFilter={onFilter}
        count={first.data && { shown: items.length, total, hasMore }}
      />
      <AdminTable
        label={t(listName(type, isNarrow))}
        list={{ ...list, items }}
        idOf={idOf}
        columns={CARD_TABLE_COLUMNS}
        cardColumns={CARD_CARD_COLUMNS}
        actions={actionsOf}
        rowHeight={type === 'script' ? 78 : 64}
        className="is-top"
        cardClass="qc-rp-rows"
        layout={{ headEnd: ({ id }) => id === TICK_COLUMN.id && <AllTick cards={items} total={total} /> }}
        empty={<NoCards isFiltered={Object.keys(query).length > 0} />}
      />
      <SelectionBar cards={items} total={total} hasMore={hasMore} onDone={first.reload} />
      <ConfirmDialog
        open={question !== null}
        title={question?.title ?? ''}
        message={question?.message ?? ''}
        confirmText={asked?.removal === 'delete' ? '删除' : '下架'}
        danger={asked?.removal === 'delete'}
        pending={shelving.isPending}
        onConfirm={shelving.confirm}
        onCancel={() => shelving.ask(null)}
      />
    </SelectionContext>
  )
}

function listName(type: RoleCardType, isNarrow: boolean): string {
  if (type === 'character') return isNarrow ? '角色（卡片）' : 'arp.characters'
  return isNarrow ? '剧本（卡片）' : '剧本'
}

function NoCards({ isFiltered }: { readonly isFiltered: boolean }) {
  const { t } = useI18n()
  return isFiltered ? (
    <StateBlock title={t('没有匹配的内容')} hint={t('换个关键词或清掉筛选')} />
  ) : (
    <StateBlock title={t('还没有内容')} hint={t('点右上角新建，或批量导入')} />
  )
}
