/*
 * Shows the address that other programs need, with a button to copy it, and the ways to further
 * help. The address comes from keyEndpoint, and copying goes through the desk that the page hands
 * in, so a copy made elsewhere on the page takes the copied mark away from here. The instructions
 * unfold inside the card, whereas the model list is opened by the page through a callback.
 */
import { ArrowUpRight, ChevronDown } from 'lucide-react'
import { useId, useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { BUILD_SETTINGS } from '../../core/settings'
import { Card, classes } from '../../shell/kit/ui'
import { CopyLine } from './CopyLine'
import { keyEndpoint } from './keyTexts'
import { countShelfModels } from './modelShelf'
import type { CopyDesk } from './useCopyDesk'
import type { ModelShelfDesk } from './useModelShelf'

/**
 * Each paragraph is both the text key for t and the React key of its element, so no two may be
 * equal.
 */
const HOW_TO = [
  '用平台 Key 在任何兼容 OpenAI 接口的软件或程序里调用模型，消耗与 App 内聊天共用同一钱包余额。',
  'Cherry Studio、Chatbox 这类软件：服务商选「OpenAI 兼容」，API 地址填上面这个地址，密钥填下面创建的 Key，模型列表会自动拉取。',
  '自己写程序：OpenAI SDK 的 baseURL 填上面这个地址；聊天走 /v1/chat/completions，模型列表走 /v1/models。',
  '极少数软件会自己再补一次 /v1，如果提示地址错误，把结尾的 /v1 去掉再试。',
] as const

/** Pages outside this application; a build that does not know their site leaves them out. */
const OUTSIDE_PAGES = [
  { label: '接入教程', host: BUILD_SETTINGS.appHost, path: '/code' },
  { label: '模型牌价', host: BUILD_SETTINGS.publicHost, path: '/price' },
].filter(({ host }) => host !== '')

interface EndpointCardProps {
  /**
   * Only its state is used here: the model count appears once that is 'ready', and until then the
   * button has the plain label.
   */
  readonly shelf: ModelShelfDesk
  readonly desk: CopyDesk
  readonly onShowModels: () => void
}

/** What other programs must know besides a key. */
export function EndpointCard({ shelf: { state }, desk, onShowModels }: EndpointCardProps) {
  const { t } = useI18n()
  // Ties the button to the instructions through aria-controls. The panel is hidden rather than
  // removed, so the id refers to an existing element even while it is folded.
  const howToId = useId()
  const [isHowToOpen, setIsHowToOpen] = useState(false)
  return (
    <Card aria-label={t('acc.endpointSection')}>
      <CopyLine wordy text={keyEndpoint()} label="复制接入地址" field="page-base" desk={desk} />
      <nav className="qc-links">
        <button
          type="button"
          aria-expanded={isHowToOpen}
          aria-controls={howToId}
          onClick={() => setIsHowToOpen(!isHowToOpen)}
        >
          {t('怎么填到软件里？')}
          <ChevronDown size={14} className={classes('qc-icon', isHowToOpen && 'is-turned')} />
        </button>
        <button type="button" onClick={onShowModels}>
          {state.status === 'ready'
            ? t('可用模型（{n}）', { n: countShelfModels(state.data) })
            : t('可用模型')}
        </button>
        {OUTSIDE_PAGES.map(({ label, host, path }) => (
          <a key={label} href={host + path} target="_blank" rel="noopener noreferrer">
            {t(label)}
            <ArrowUpRight size={13} className="qc-icon" />
          </a>
        ))}
      </nav>
      <div id={howToId} className="qc-keyhowto" hidden={!isHowToOpen}>
        {HOW_TO.map(paragraph => (
          <p key={paragraph}>{t(paragraph)}</p>
        ))}
      </div>
    </Card>
  )
}
