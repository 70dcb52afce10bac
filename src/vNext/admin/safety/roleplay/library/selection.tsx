import { createContext, useCallback, useContext, useMemo, useState } from 'react'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { Checkbox } from '../../../../shell/ui'

export interface Selection {
  /** In the order in which they were ticked. */
  readonly ids: ReadonlySet<string>
  readonly set: (ids: Iterable<string>, isTicked: boolean) => void
  readonly clear: () => void
}

const NOTHING: ReadonlySet<string> = new Set()

/** Ticked rows, until the list is another one: a reload leaves them, a new filter does not. */
export function useSelection(list: unknown): Selection {
  const [held, setHeld] = useState({ list, ids: NOTHING })
  const ids = held.list === list ? held.ids : NOTHING
  const set = useCallback(
    (changed: Iterable<string>, isTicked: boolean) =>
      setHeld(held => {
        const ids = new Set(held.list === list ? held.ids : NOTHING)
        for (const id of changed) {
          if (isTicked) ids.add(id)
          else ids.delete(id)
        }
        return { list, ids }
      }),
    [list],
  )
  const clear = useCallback(() => setHeld({ list, ids: NOTHING }), [list])
  return useMemo(() => ({ ids, set, clear }), [ids, set, clear])
}

/** A tick changes its own box; the row around it is not drawn again. */
export const SelectionContext = createContext<Selection>({ ids: NOTHING, set() {}, clear() {} })

export function RowTick({ id, name }: { readonly id: string; readonly name: string }) {
  const { t } = useI18n()
  const { ids, set } = useContext(SelectionContext)
  return (
    <Checkbox
      aria-label={t('选择 {name}', { name })}
      checked={ids.has(id)}
      onChange={isTicked => set([id], isTicked)}
    >
      {null}
    </Checkbox>
  )
}
