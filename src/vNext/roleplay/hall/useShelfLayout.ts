import { useState } from 'react'
import { deviceStorage } from '../../core/storage/safe'

const SHELF_VIEW_KEY = 'qc-rp-shelf-view'

export type ShelfLayout = 'grid' | 'list'

/** Covers or rows, as whoever uses this device last chose. */
export function useShelfLayout() {
  const [layout, setLayout] = useState<ShelfLayout>(() =>
    deviceStorage.get(SHELF_VIEW_KEY) === 'list' ? 'list' : 'grid',
  )
  const changeLayout = (next: ShelfLayout) => {
    setLayout(next)
    deviceStorage.set(SHELF_VIEW_KEY, next)
  }
  return [layout, changeLayout] as const
}
