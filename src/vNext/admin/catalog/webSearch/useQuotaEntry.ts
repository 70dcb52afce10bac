/*
 * Holds the remaining count being typed for one provider and sends it, or the request to clear it,
 * to the backend. Both requests go through one action, so they share the busy flag and the
 * handling of success and failure. The returned quota replaces the old one in the list of
 * `useSearchQuotas`.
 */
import { useState } from 'react'
import type { WebSearchProvider, WebSearchQuota } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { translate } from '../../../core/i18n/translate'
import { useAction } from '../../../shell/kit/data/useAction'
import { useToast } from '../../../shell/kit/ui'
import { searchProviderName } from './searchProviders'
import { parseRemaining } from './searchQuota'
import type { SearchQuotasState } from './useSearchQuotas'

/** What is typed for one provider, and what was wrong with it. */
interface Entry {
  readonly provider: WebSearchProvider
  readonly text: string
  readonly fault: string | null
}

interface QuotaChange {
  readonly provider: WebSearchProvider
  readonly send: () => Promise<WebSearchQuota>
  readonly report: string
}

export type QuotaEntryState = ReturnType<typeof useQuotaEntry>

/** The count that an administrator copies from the provider's own console. */
export function useQuotaEntry(provider: WebSearchProvider, { read, isLoading, change }: SearchQuotasState) {
  const api = useApi()
  const toast = useToast()
  const empty: Entry = { provider, text: '', fault: null }
  const [latest, setEntry] = useState(empty)
  // Text belongs to the provider it was typed for. Another provider starts empty without an effect
  // to reset it, and going back shows the old text unless something was entered meanwhile.
  const entry = latest.provider === provider ? latest : empty

  const action = useAction({
    send: ({ send }: QuotaChange) => send(),
    isRepeatable: true,
    onDone: (quota, { provider: changed, report }) => {
      change(quotas => ({
        ...quotas,
        items: quotas.items.map(known => (known.provider === quota.provider ? quota : known)),
      }))
      // A list on its way may have been read before the change.
      if (isLoading) read.reload()
      // The provider on show may have changed while the request ran; its text must not be wiped by
      // another's success.
      if (changed === provider) setEntry(empty)
      toast(report)
    },
    onFail: ({ message }, { provider: changed }) => {
      // Likewise a fault is not put beside another provider's field; true is returned only when
      // the message is shown here.
      if (changed !== provider) return false
      setEntry({ ...entry, fault: message })
      return true
    },
  })
  const start = (send: QuotaChange['send'], report: string) => {
    setEntry({ ...entry, fault: null })
    action.run({ provider, send, report })
  }
  const name = searchProviderName(provider, '联网搜索')

  return {
    ...entry,
    isBusy: action.busy,
    type: (text: string) => setEntry({ ...entry, text }),
    empty: () => setEntry(empty),

    save: () => {
      if (action.busy) return
      const remaining = parseRemaining(entry.text)
      // Compared with null because 0 is a valid count. " 600 " gives 600, while "1.5", "-5" and
      // nine digits are refused.
      if (remaining === null) {
        return setEntry({ ...entry, fault: translate('剩余次数要填 0–99999999 的整数，例如 600') })
      }
      start(
        () => api.admin.saveWebSearchQuota({ provider, remaining }),
        translate('已记录 {name} 剩余 {n} 次，之后按成功调用自动递减', { name, n: entry.text.trim() }),
      )
    },

    clear: () =>
      start(
        () => api.admin.clearWebSearchQuota(provider),
        translate('已清除 {name} 的剩余次数录入', { name }),
      ),
  }
}
