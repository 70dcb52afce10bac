import { useState } from 'react'
import type { AdminRoleCard, RoleCardType } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import {
  Card,
  Checkbox,
  ConfirmDialog,
  PagedTable,
  type RowAction,
  Skeleton,
  StateBlock,
  useNarrow,
} from '../../../../shell/ui'
import { showNoAccess } from '../../../frame/AdminPage'
import { CardFilterBar } from './CardFilterBar'
import { CARD_CARD_COLUMNS, CARD_TABLE_COLUMNS, TICK_COLUMN } from './cardColumns'
import type { CardFilter } from './cardFilter'
import { type CardQuestion, isHallEntry, questionTexts } from './cardQuestions'
import { SelectionBar } from './SelectionBar'
import { SelectionContext, useSelection } from './selection'
import { useCardActions } from './useCardActions'
import { idOf, useCardList } from './useCardList'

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
  const { items, total, first, query } = list
  const selection = useSelection(query)
  const [asked, setAsked] = useState<CardQuestion | null>(null)
  const actions = useCardActions({ list, selection, onSettled: () => setAsked(null) })

  const hasMore = list.foot.phase === 'more' || list.foot.phase === 'loading' || list.foot.phase === 'failed'
  const selected = {
    count: selection.ids.size,
    entryCount: items.filter(card => selection.ids.has(card.id) && isHallEntry(card)).length,
    total,
    hasMore,
  }
  // A question about the selection goes with it.
  const question = asked && (asked.card || selected.count > 0) ? asked : null
  const texts = question && questionTexts(question, selected)

  const actionsOf = (card: AdminRoleCard): readonly RowAction[] => {
    const isPublished = card.status === 'published'
    const turn: RowAction = {
      id: 'status',
      label: t(isPublished ? '下架' : '上架'),
      busy: actions.turningId === card.id,
      disabled: actions.isTurning,
      onSelect: () => (isPublished ? setAsked({ action: 'hide', card }) : actions.turn(card)),
    }
    return [
      { label: t('编辑'), onSelect: () => onEdit(card) },
      { label: t('世界书'), onSelect: () => onLore(card) },
      // Users' own characters are theirs alone.
      ...(card.owner === null || card.type === 'script' ? [turn] : []),
      { label: t('删除'), danger: true, onSelect: () => setAsked({ action: 'delete', card }) },
    ]
  }
  const confirm = () => {
    if (!question) return
    if (!question.card) {
      setAsked(null)
      actions.runBatch(question.action)
    } else if (question.action === 'delete') actions.remove(question.card)
    else actions.turn(question.card)
  }
  const allName =
    total === undefined
      ? t('全选已加载的 {n} 条', { n: items.length })
      : t('全选已加载的 {n} 条（共 {total} 条）', { n: items.length, total })

  return (
    <SelectionContext value={selection}>
      <CardFilterBar
        filter={filter}
        onFilter={onFilter}
        count={first.data && { shown: items.length, total, hasMore }}
      />
      <PagedTable
        label={t(listName(type, isNarrow))}
        list={{ ...list, items }}
        idOf={idOf}
        columns={CARD_TABLE_COLUMNS}
        cardColumns={CARD_CARD_COLUMNS}
        actions={actionsOf}
        rowHeight={64}
        className="is-top"
        refused={showNoAccess}
        skeleton={<Skeleton height={320} radius={16} />}
        frame={rows => (
          <Card flush className="qc-admin-list">
            {rows}
          </Card>
        )}
        layout={{
          headEnd: ({ id }) =>
            id === TICK_COLUMN.id && (
              <Checkbox
                aria-label={allName}
                title={allName}
                checked={items.length > 0 && selection.ids.size === items.length}
                onChange={isTicked => (isTicked ? selection.set(items.map(idOf), true) : selection.clear())}
              >
                {null}
              </Checkbox>
            ),
        }}
        empty={<NoCards isAwaited={first.status === 'loading'} isFiltered={Object.keys(query).length > 0} />}
      />
      {selected.count > 0 && (
        <SelectionBar
          count={selected.count}
          busy={actions.isBatching}
          onPublish={() => actions.runBatch('publish')}
          onHide={() => setAsked({ action: 'hide', card: null })}
          onDelete={() => setAsked({ action: 'delete', card: null })}
          onClear={selection.clear}
        />
      )}
      <ConfirmDialog
        open={question !== null}
        title={texts?.title ?? ''}
        message={texts?.message ?? ''}
        confirmText={question?.action === 'delete' ? '删除' : '下架'}
        danger={question?.action === 'delete'}
        pending={actions.isTurning || actions.isRemoving}
        onConfirm={confirm}
        onCancel={() => setAsked(null)}
      />
    </SelectionContext>
  )
}

function listName(type: RoleCardType, isNarrow: boolean): string {
  if (type === 'character') return isNarrow ? '角色（卡片）' : 'arp.characters'
  return isNarrow ? '剧本（卡片）' : '剧本'
}

interface NoCardsProps {
  /** Others are on their way: nobody knows yet that there are none. */
  readonly isAwaited: boolean
  readonly isFiltered: boolean
}

function NoCards({ isAwaited, isFiltered }: NoCardsProps) {
  const { t } = useI18n()
  if (isAwaited) return <Skeleton height={160} radius={0} />
  return isFiltered ? (
    <StateBlock title={t('没有匹配的内容')} hint={t('换个关键词或清掉筛选')} />
  ) : (
    <StateBlock title={t('还没有内容')} hint={t('点右上角新建，或批量导入')} />
  )
}
