import { useContext } from 'react'
import type { AdminRoleCard } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { Checkbox } from '../../../../shell/kit/ui'
import { SelectionContext, useIsSelected, useSelectedIds } from './selection'

export function RowTick({ id, name }: Pick<AdminRoleCard, 'id' | 'name'>) {
  const { t } = useI18n()
  const selection = useContext(SelectionContext)
  return (
    <Checkbox
      aria-label={t('选择 {name}', { name })}
      checked={useIsSelected(selection, id)}
      onChange={isTicked => selection.set([id], isTicked)}
    >
      {null}
    </Checkbox>
  )
}

interface AllTickProps {
  readonly cards: readonly AdminRoleCard[]
  /** Undefined where the backend does not count them. */
  readonly total: number | undefined
}

/** For all cards that are loaded. */
export function AllTick({ cards, total }: AllTickProps) {
  const { t } = useI18n()
  const selection = useContext(SelectionContext)
  const { size } = useSelectedIds(selection)
  const n = cards.length
  const name =
    total === undefined
      ? t('全选已加载的 {n} 条', { n })
      : t('全选已加载的 {n} 条（共 {total} 条）', { n, total })
  return (
    <Checkbox
      aria-label={name}
      title={name}
      checked={n > 0 && size === n}
      onChange={isTicked => selection.replace(isTicked ? cards.map(({ id }) => id) : [])}
    >
      {null}
    </Checkbox>
  )
}
