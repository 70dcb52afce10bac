import { useKept } from '../../../../shell/kit/data/useKept'
import type { HistoryTab } from '../moderationTables'

/** Whose history is read, and where in it. */
export interface HistoryPlace {
  readonly userId: string
  readonly userLabel: string
  /** Empty for none. */
  readonly conversationId: string
  readonly tab: HistoryTab
}

interface OpenHistory extends HistoryPlace {
  readonly isOpen: boolean
  /** Counts the openings: each begins afresh. */
  readonly opening: number
}

const CLOSED: OpenHistory = {
  userId: '',
  userLabel: '',
  conversationId: '',
  tab: 'chat',
  isOpen: false,
  opening: 0,
}

export type HistoryDrawer = ReturnType<typeof useHistoryDrawer>

export function useHistoryDrawer() {
  const [{ isOpen, opening, ...place }, setDrawer] = useKept('history', CLOSED)
  return {
    isOpen,
    opening,
    place,
    open: (place: HistoryPlace) =>
      setDrawer(({ opening }) => ({ ...place, isOpen: true, opening: opening + 1 })),
    go: (next: Partial<HistoryPlace>) => setDrawer(now => ({ ...now, ...next })),
    close: () => setDrawer(now => ({ ...now, isOpen: false })),
  }
}
