import { useState } from 'react'
import type { WebSearchConfig, WebSearchProvider } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { translate } from '../../../core/i18n/translate'
import { isInDoubt } from '../../../shell/kit/data/doubt'
import { useAction } from '../../../shell/kit/data/useAction'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useKept } from '../../../shell/kit/data/useKept'
import { useLocalChanges } from '../../../shell/kit/data/useLocalChanges'
import { useToast } from '../../../shell/kit/ui'
import { isApiKey } from './searchKeys'
import { searchProviderName } from './searchProviders'

const KEY_FAULT = 'API Key 需为 8–512 位且不能包含空格或换行'

interface KeyChange {
  readonly provider: WebSearchProvider
  /** A function keeps the key out of everything that could write an input down. */
  readonly send: () => Promise<WebSearchConfig>
  readonly report: (config: WebSearchConfig) => string
  /** What was typed has served, or has no use any more. */
  readonly emptiesBox: boolean
}

/** The provider on show: the active one, until another is pressed and while the same one stays active. */
interface Shown {
  readonly provider: WebSearchProvider
  readonly whileActive: string
}

export type SearchKeysState = ReturnType<typeof useSearchKeys>

/** The providers' keys, and which of them searches. `onKeysChanged` follows a key that was saved or deleted. */
export function useSearchKeys(onKeysChanged: () => void) {
  const api = useApi()
  const toast = useToast()
  const read = useAsyncResource(() => api.admin.webSearchConfig(), [api])
  const [config, setConfig] = useLocalChanges(read.data)
  const [shown, setShown] = useKept<Shown>('provider', { provider: 'bocha', whileActive: '' })
  const provider = config && config.provider !== shown.whileActive ? config.provider : shown.provider

  const [keyText, setKeyText] = useState('')
  const [isKeyVisible, setIsKeyVisible] = useState(false)
  const [fault, setFault] = useState<string | null>(null)
  const [isRemoving, setIsRemoving] = useState(false)

  const change = useAction({
    send: ({ send }: KeyChange) => send(),
    inline: true,
    isRepeatable: true,
    onDone: (answer, { report, emptiesBox }) => {
      setConfig(() => answer)
      // Whichever searches now, also when it is the one that did before another was pressed.
      if (answer.provider !== config?.provider) {
        setShown({ provider: answer.provider, whileActive: answer.provider })
      }
      toast(report(answer))
      if (!emptiesBox) return
      setKeyText('')
      setIsKeyVisible(false)
      setIsRemoving(false)
      onKeysChanged()
    },
    onFail: (error, changed) => {
      const isElsewhere = changed.provider !== provider
      // The question lies over the line that tells of it.
      if (isRemoving || isElsewhere) toast(error.message)
      // The key may be deleted: the page tells, and there may be nothing left to ask about.
      if (isInDoubt(error)) setIsRemoving(false)
      return isElsewhere
    },
  })
  const start = (input: Omit<KeyChange, 'provider'>) => {
    setFault(null)
    change.run({ ...input, provider })
  }
  /** Toasts speak of the search as such where a provider has no name here. */
  const nameOf = (id: string) => searchProviderName(id, '联网搜索')

  return {
    read,
    config,
    provider,
    keyText,
    isKeyVisible,
    isRemoving,
    isBusy: change.busy,
    error: fault ?? change.error?.message,
    setKeyText,
    toggleKey: () => setIsKeyVisible(isVisible => !isVisible),
    setIsRemoving,

    show: (next: WebSearchProvider) => {
      setShown({ provider: next, whileActive: config?.provider ?? '' })
      setFault(null)
      change.clearError()
    },

    save: () => {
      if (change.busy) return
      const apiKey = keyText.trim()
      if (!isApiKey(apiKey)) return setFault(translate(KEY_FAULT))
      start({
        send: () => api.admin.saveWebSearchConfig({ provider, apiKey }),
        report: saved => translate('已保存并启用 {name}，新请求立即生效', { name: nameOf(saved.provider) }),
        emptiesBox: true,
      })
    },

    activate: () =>
      start({
        send: () => api.admin.activateWebSearchProvider(provider),
        report: saved => translate('已切换到 {name}，新请求立即生效', { name: nameOf(saved.provider) }),
        emptiesBox: false,
      }),

    remove: () => {
      const wasActive = config?.provider === provider
      const name = nameOf(provider)
      start({
        send: () => api.admin.clearWebSearchConfig(provider),
        report: left => {
          if (!wasActive) return translate('已删除 {name} 的 Key（当前使用的服务不受影响）', { name })
          return left.configured
            ? translate('已删除 {name} 的自填 Key，现已回落到服务器环境变量', { name })
            : translate('已删除 {name} 的 Key，联网查询暂时不可用', { name })
        },
        emptiesBox: true,
      })
    },
  }
}
