import type { MouseEvent } from 'react'
import { presentEntry } from '../../../shell/kit/routing/historyEntry'
import { useHashRoute } from '../../../shell/kit/routing/useHashRoute'

/** What the address of a page says that was opened from the ledger. */
export const FROM_LEDGER = 'ledger'

/**
 * For the header of such a page: its arrow leads back in the history, to the ledger as it was left, with its filters
 * and the place in its list. Opened in a tab of its own, the page has no ledger behind it.
 */
export function useLedgerBehind() {
  const isFromLedger = useHashRoute().query.get('from') === FROM_LEDGER
  if (!isFromLedger || presentEntry().step === 0) return null
  return { back: '/wallet/transactions', backLabel: '返回', onBack: goBack }
}

function goBack(press?: MouseEvent): void {
  // With such a key the browser opens the ledger elsewhere.
  if (!press || press.ctrlKey || press.metaKey || press.shiftKey) return
  press.preventDefault()
  history.back()
}
