import type { AdminRoleCard } from '../../../../core/api/types'
import { translate } from '../../../../core/i18n/translate'

/** What takes cards from the halls, and is asked about first. */
export type Removal = 'hide' | 'delete'

interface Question {
  readonly title: string
  readonly message: string
}

/** Through such a card one enters the Mystic Hall. */
export const isHallEntry = ({ divinationKind }: Pick<AdminRoleCard, 'divinationKind'>): boolean =>
  divinationKind !== null

export function cardQuestion(removal: Removal, card: AdminRoleCard): Question {
  const { name } = card
  if (removal === 'delete') {
    return {
      title: translate('删除「{name}」？', { name }),
      message: translate(
        isHallEntry(card)
          ? '这是玄学馆入口卡（含 1 张玄学馆入口卡），删除后该玩法入口从玄学馆消失。内容与媒体一并删除，已有会话降级为普通聊天。此操作不可撤销。'
          : '内容与媒体一并删除，已有会话降级为普通聊天。此操作不可撤销。',
      ),
    }
  }
  return {
    title: translate('下架「{name}」？', { name }),
    message: translate(
      isHallEntry(card)
        ? '这是玄学馆入口卡，下架后对应玩法入口从玄学馆消失（重新上架即恢复）。'
        : '下架后这张卡从广场撤下，用户搜不到也开不了新会话（重新上架即恢复）。',
    ),
  }
}

export interface SelectedCards {
  readonly count: number
  readonly entryCount: number
  /** Of the whole list; undefined where the backend does not count it. */
  readonly total: number | undefined
  /** There are cards that are not loaded. */
  readonly hasMore: boolean
}

export function batchQuestion(
  removal: Removal,
  { count, entryCount, total, hasMore }: SelectedCards,
): Question {
  const isDeleting = removal === 'delete'
  const usual = isDeleting
    ? '内容与媒体一并删除，已有会话降级为普通聊天。此操作不可撤销。'
    : '下架后这些卡从广场撤下，用户搜不到也开不了新会话（重新上架即恢复）。'
  const withEntries = isDeleting
    ? '选中含 {n} 张玄学馆入口卡，删除后对应玩法入口从玄学馆消失。内容与媒体一并删除，已有会话降级为普通聊天。此操作不可撤销。'
    : '选中含 {n} 张玄学馆入口卡，下架后对应玩法入口从玄学馆消失（重新上架即恢复）。其余卡片只从广场撤下。'
  const rest =
    total === undefined
      ? translate('内容库还有未加载的条目，本次只处理已选中的 {n} 条。', { n: count })
      : translate('内容库共 {total} 条，还有未加载的条目，本次只处理已选中的 {n} 条。', { total, n: count })
  const message = translate(entryCount > 0 ? withEntries : usual, { n: entryCount })
  return {
    title: translate(isDeleting ? '批量删除 {n} 项？' : '批量下架 {n} 项？', { n: count }),
    message: hasMore ? `${message} ${rest}` : message,
  }
}
