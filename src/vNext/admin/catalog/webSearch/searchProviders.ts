import type { WebSearchProvider } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'

/** Who can search the web for the chat. Names, descriptions and placeholders are text keys. */
export interface SearchProvider {
  readonly id: WebSearchProvider
  readonly name: string
  readonly description: string
  readonly keyPlaceholder: string
  /** Where its keys are made and its searches are counted. */
  readonly consoleUrl: string
}

export const WEB_SEARCH_PROVIDERS: readonly SearchProvider[] = [
  {
    id: 'bocha',
    name: '博查搜索',
    description: '国内直连，中文搜索结果更友好；你提供的试用 Key 属于这一项',
    keyPlaceholder: 'sk-…',
    consoleUrl: 'https://open.bochaai.com',
  },
  {
    id: 'tavily',
    name: 'Tavily',
    description: '面向 AI 应用的搜索服务，可作为备用搜索渠道',
    keyPlaceholder: 'tvly-…',
    consoleUrl: 'https://app.tavily.com',
  },
  {
    id: 'zhipu',
    name: '智谱搜索',
    description: '智谱开放平台联网搜索（自研引擎），国内直连、约 3 分/次',
    keyPlaceholder: '形如 xxxx.xxxx 的智谱平台 API Key',
    consoleUrl: 'https://open.bigmodel.cn',
  },
]

export const findSearchProvider = (id: string): SearchProvider | undefined =>
  WEB_SEARCH_PROVIDERS.find(provider => provider.id === id)

/** What a provider is called; one that the console does not know, by its id or as the caller says. */
export function searchProviderName(id: string, unknown = id): string {
  return translate(findSearchProvider(id)?.name ?? unknown)
}
