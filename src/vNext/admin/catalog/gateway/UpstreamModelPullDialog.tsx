import { RefreshCw } from 'lucide-react'
import { type CSSProperties, useDeferredValue, useMemo, useState } from 'react'
import type { AdminModel, UpstreamModels } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { AsyncResourceState } from '../../../shell/kit/data/useAsyncResource'
import { Button, Dialog, ErrorState, SearchInput, Select, Skeleton, StateBlock } from '../../../shell/kit/ui'
import { channelTitle } from '../rules/channelNames'
import { UpstreamRowList } from './UpstreamRowList'
import './upstreamPull.css'
import { gatewayChannels, matchingRows, upstreamRows } from './upstreamRows'

interface UpstreamModelPullDialogProps {
  /** What the gateway can call; the page shares it with the model editor. */
  readonly upstream: AsyncResourceState<UpstreamModels>
  readonly shelf: readonly AdminModel[]
  readonly onClose: () => void
  /** Puts a model on the shelf, by its upstream name. */
  readonly onOnboard: (name: string) => void
}

/** What the gateway can call right now, and what of it the shelf already sells. */
export function UpstreamModelPullDialog({
  upstream,
  shelf,
  onClose,
  onOnboard,
}: UpstreamModelPullDialogProps) {
  const { t } = useI18n()
  return (
    <Dialog
      open
      title={t('拉取岱衡模型')}
      width={560}
      onClose={onClose}
      footer={
        <>
          <Button small variant="ghost" disabled={upstream.status === 'loading'} onClick={upstream.reload}>
            <RefreshCw size={15} className="qc-icon" />
            {t('重新拉取')}
          </Button>
          <Button small variant="primary" onClick={onClose}>
            {t('完成')}
          </Button>
        </>
      }
    >
      <UpstreamChoice upstream={upstream} shelf={shelf} onOnboard={onOnboard} />
    </Dialog>
  )
}

function UpstreamChoice({ upstream, shelf, onOnboard }: Omit<UpstreamModelPullDialogProps, 'onClose'>) {
  const { t } = useI18n()
  // Both outlive a reload: a channel that comes back is chosen again.
  const [text, setText] = useState('')
  const [chosen, setChosen] = useState('')

  if (upstream.status === 'loading') return <Skeleton height={220} radius={12} />
  if (upstream.status === 'error') return <ErrorState error={upstream.error} onRetry={upstream.reload} />
  if (upstream.data.names.length === 0) {
    return <StateBlock title={t('岱衡暂不可达或未配置任何模型。确认网关正常后点「重新拉取」。')} />
  }
  return (
    <UpstreamShelf
      upstream={upstream.data}
      shelf={shelf}
      filter={{ text, setText, chosen, setChosen }}
      onOnboard={onOnboard}
    />
  )
}

interface UpstreamShelfProps {
  readonly upstream: UpstreamModels
  readonly shelf: readonly AdminModel[]
  readonly filter: {
    readonly text: string
    readonly setText: (text: string) => void
    readonly chosen: string
    readonly setChosen: (channel: string) => void
  }
  readonly onOnboard: (name: string) => void
}

function UpstreamShelf({ upstream, shelf, filter, onOnboard }: UpstreamShelfProps) {
  const { t } = useI18n()
  const { text, setText, chosen, setChosen } = filter
  const channels = useMemo(() => gatewayChannels(upstream), [upstream])
  const rows = useMemo(() => upstreamRows(upstream, shelf), [upstream, shelf])
  const channel = channels.some(({ name }) => name === chosen) ? chosen : ''
  const scoped = useMemo(
    () => (channel ? rows.filter(row => row.channels.includes(channel)) : rows),
    [rows, channel],
  )
  // Typing goes first, the list follows.
  const query = useDeferredValue(text)
  const shown = useMemo(() => matchingRows(scoped, query), [scoped, query])

  const summary = [
    channel
      ? t('渠道「{channel}」共 {n} 个可调用模型', { channel: channelTitle(channel), n: scoped.length })
      : t('岱衡当前共 {n} 个可调用模型', { n: scoped.length }),
    t('，其中 {n} 个已被货架挂用。「上架」只预填名字与供应商，价格需人工确认后填写。', {
      n: scoped.filter(({ shelved }) => shelved.length > 0).length,
    }),
    Object.keys(upstream.channels).length === 0
      ? t('（渠道归属暂不可见：后端未配岱衡管理令牌或管理接口不可达）')
      : t('模型名下方是它在岱衡的渠道归属；多上游同名模型混在一起时，用左侧下拉锁定只看某一个渠道。'),
  ]
  const nothing = () => {
    if (query.trim() === '') return t('渠道「{channel}」下没有模型', { channel: channelTitle(channel) })
    return channel
      ? t('渠道「{channel}」里没有匹配「{query}」的模型', { channel: channelTitle(channel), query })
      : t('没有匹配「{query}」的模型', { query })
  }

  return (
    <div className="qc-pull" style={{ '--rows': scoped.length } as CSSProperties}>
      <div className="qc-pull-filter">
        {channels.length > 0 && (
          <Select
            small
            aria-label={t('按岱衡渠道筛选')}
            value={channel}
            onChange={setChosen}
            options={[
              { value: '', label: t('全部渠道') },
              ...channels.map(({ name, count }) => ({
                value: name,
                label: t('{name}（{n} 个模型）', { name: channelTitle(name), n: count }),
              })),
            ]}
          />
        )}
        <SearchInput label={t('筛选模型名或渠道名…')} value={text} onChange={setText} />
      </div>
      <p className="qc-hint">{summary}</p>
      {shown.length > 0 ? (
        <UpstreamRowList rows={shown} onOnboard={onOnboard} />
      ) : (
        <p className="qc-pull-nothing" role="status">
          {nothing()}
        </p>
      )}
    </div>
  )
}
