/*
 * Shows how full the model's context window is and what fills it. Message statistics are computed
 * from the chat store, the draft's tokens come from the composer and the platform prompt's count
 * is fetched from the backend. `contextUsage` merges them into shares and a warning,
 * `contextBreakdown` into percentages. Until the backend has answered, the local figures stand
 * alone. A roleplay conversation gets a note in place of the compaction controls.
 */
import { ChevronDown, TriangleAlert } from 'lucide-react'
import { type CSSProperties, useEffect, useMemo, useState } from 'react'
import type { ContextInsight } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatTokenCount } from '../../shell/kit/format'
import { Sheet, TermHint } from '../../shell/kit/ui'
import { useComposerState } from '../composer/composerContext'
import { composerTokens } from '../composer/contextEstimate'
import { findActiveModel } from '../rules/activeModel'
import { computeContextStats } from '../rules/contextStats'
import { type ContextStats, useChat, useChatActions } from '../state/chatState'
import { CompactionControls } from './CompactionControls'
import { type ContextPart, contextBreakdown } from './contextBreakdown'
import '../../shell/kit/ui/banner.css'
import './contextPanel.css'
import { type ContextUsage, contextUsage } from './contextUsage'

interface ContextPanelProps {
  readonly open: boolean
  readonly onClose: () => void
}

/** How much of the model's window the conversation fills, with what, and how to make room. */
export function ContextPanel({ open, onClose }: ContextPanelProps) {
  const { t } = useI18n()
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('上下文')}
      footnote={t('token 数为本地估算，实际用量与费用以服务端账单为准')}
    >
      <ContextDetails onClose={onClose} />
    </Sheet>
  )
}

function ContextDetails({ onClose }: Pick<ContextPanelProps, 'onClose'>) {
  const { t } = useI18n()
  // 0 means that no window is known. The capacity then shows a plain token count, without a limit
  // and without a bar.
  const window = useChat(state => findActiveModel(state)?.contextWindow ?? 0)
  const isRoleplay = useChat(state => state.conversation?.kind === 'roleplay')
  // Counted apart from the stats, so that the bar can show the draft as a segment of its own.
  const draftTokens = useComposerState(composerTokens)
  const stats = useContextStats()
  const insight = useContextInsight()
  // A platform count that is not there yet enters as 0, so the used amount rises once it arrives.
  const usage = contextUsage(stats, insight?.platformPromptTokens ?? 0, draftTokens, window)
  return (
    <div className="qc-ctx">
      <Capacity usage={usage} stats={stats} window={window} />
      {usage.warning && <ContextWarning warning={usage.warning} />}
      <Breakdown stats={stats} platformTokens={insight?.platformPromptTokens} />
      <CacheSaving insight={insight} />
      {isRoleplay ? (
        <div className="qc-ctx-block">
          <b>{t('剧情记忆')}</b>
          <small>{t('角色会话的较早剧情会自动折成「剧情往事」纪要（按用量计费），无需手动压缩')}</small>
        </div>
      ) : (
        <CompactionControls messageCount={stats.messageCount} onClose={onClose} />
      )}
    </div>
  )
}

function ContextWarning({ warning }: { warning: 'heavy' | 'full' }) {
  const { t } = useI18n()
  // The two warnings differ in text alone: "heavy" speaks of slow answers, the other of a window
  // that is nearly full.
  const isHeavy = warning === 'heavy'
  return (
    <div className="qc-banner is-warn" role="alert">
      <TriangleAlert size={16} className="qc-icon" />
      <div>
        <b>{t(isHeavy ? '这段对话有点重了' : '快装不下了')}</b>
        <p>
          {t(
            isHeavy
              ? '内容较多，回答会变慢，也更容易超时；建议压缩较早的消息。'
              : '已接近当前模型的容量上限，压缩后才能继续畅聊。',
          )}
        </p>
      </div>
    </div>
  )
}

function useContextStats(): ContextStats {
  const items = useChat(state => state.items)
  const conversation = useChat(state => state.conversation)
  const { contextLimit, systemPrompt } = useChat(state => state.settings)
  // A changing draft renders the details again without touching these four inputs, so the
  // statistics are not computed anew for it.
  return useMemo(
    () => computeContextStats(items, conversation, contextLimit, systemPrompt),
    [items, conversation, contextLimit, systemPrompt],
  )
}

/** What only the backend knows; the panel does without it until it is there. */
function useContextInsight(): ContextInsight | null {
  const { fetchContextInsight } = useChatActions()
  const [insight, setInsight] = useState<ContextInsight | null>(null)
  useEffect(() => {
    // Belongs to this run of the effect. A reply that comes after the cleanup is dropped, so it
    // can neither reach a closed panel nor overwrite the result of a later fetcher.
    let isOpen = true
    void fetchContextInsight().then(loaded => {
      // An empty reply leaves the insight as it was, which is null at first; the panel then goes
      // on with local figures.
      if (isOpen && loaded) setInsight(loaded)
    })
    return () => {
      isOpen = false
    }
  }, [fetchContextInsight])
  return insight
}

interface CapacityProps {
  readonly usage: ContextUsage
  readonly stats: ContextStats
  readonly window: number
}

/**
 * Keeps a small share visible: with a least width of 2, a share of 0.005 becomes 2%, 0.5 becomes
 * 50% and 0 stays 0%.
 */
const atLeast = (least: number, share: number): CSSProperties => ({
  width: `${share > 0 ? Math.max(least, share * 100) : 0}%`,
})

function Capacity({ usage, stats, window }: CapacityProps) {
  const { t } = useI18n()
  const { used, withDraft, usedShare, draftShare, totalShare } = usage
  // The used amount without the platform prompt, so `used - chat` below is that prompt alone. With
  // 300 tokens of chat, 100 of persona and 100 of platform, `used` is 500 and `chat` 400; the
  // explaining line appears because they differ.
  const chat = stats.tokens + stats.personaTokens
  return (
    <div className="qc-ctx-capacity">
      <p className="qc-ctx-row">
        <b>{t('已用容量')}</b>
        <TermHint
          text={t(
            '已经进入这段对话的内容合计：聊天记录、图片文件、压缩摘要、角色设定和平台提示词。正在输入的草稿以金色段叠加在进度条上；斜杠后是当前模型一次能装下的上限。',
          )}
        />
        <span>
          {window > 0
            ? t('约 {used} / {limit} token', {
                used: formatTokenCount(used),
                limit: formatTokenCount(window),
              })
            : t('约 {n} token', { n: formatTokenCount(used) })}
        </span>
      </p>
      {window > 0 && (
        <>
          <div
            className="qc-ctx-bar"
            role="progressbar"
            aria-label={t('上下文用量')}
            aria-valuemin={0}
            aria-valuemax={window}
            aria-valuenow={Math.min(withDraft, window)}
          >
            <i className={usage.warning ? 'is-warn' : undefined} style={atLeast(2, usedShare)} />
            <i className="is-draft" style={atLeast(1, draftShare)} />
          </div>
          <small>{t('已用约 {pct}%', { pct: Math.round(totalShare * 100) })}</small>
        </>
      )}
      {used > chat && (
        <small>
          {t('输入栏上的数字只算聊天记录与角色设定（约 {chat}）；这里加上了平台提示词约 {platform}', {
            chat: formatTokenCount(chat),
            platform: formatTokenCount(used - chat),
          })}
        </small>
      )}
    </div>
  )
}

/** The labels are text keys. */
const PART_LABELS = {
  messages: '聊天消息',
  media: '图片与附件',
  summary: '前文摘要',
  persona: '角色设定',
  platform: '平台提示词',
} as const satisfies Record<ContextPart, string>

interface BreakdownProps {
  readonly stats: ContextStats
  readonly platformTokens: number | undefined
}

/**
 * Lists the parts in the order `contextBreakdown` gives them, largest first. The markers fade with
 * the rank: 1, 0.84, 0.68, 0.52 and 0.36 for five parts.
 */
function Breakdown({ stats, platformTokens }: BreakdownProps) {
  const { t } = useI18n()
  const [isOpen, setIsOpen] = useState(false)
  // The stats bring the four local counts. An undefined platform count is treated as 0 and so
  // yields no row.
  const parts = contextBreakdown({ ...stats, platformTokens })
  // Stands after the hooks, which React needs in the same order on every render. Without a filled
  // part there is nothing to unfold.
  if (parts.length === 0) return null
  return (
    <div className="qc-ctx-parts">
      <button type="button" className="qc-ctx-row" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <b>{t('组成明细')}</b>
        <span>{t('详情')}</span>
        <ChevronDown size={16} className="qc-icon" />
      </button>
      {isOpen && (
        <ul>
          {parts.map(({ key, pct }, index) => (
            <li key={key} className="qc-ctx-row">
              <i style={{ opacity: Math.max(0.25, 1 - index * 0.16) }} />
              {t(PART_LABELS[key])}
              {key === 'messages' && ` · ${t('{n} 条', { n: stats.messageCount })}`}
              <span>{pct}%</span>
            </li>
          ))}
        </ul>
      )}
    </div>
  )
}

function CacheSaving({ insight }: { insight: ContextInsight | null }) {
  const { t } = useI18n()
  // Without cached input there is no saving to report, and the line disappears.
  if (!insight || insight.cachedInputTokens <= 0) return null
  const { cacheHitRatePct: hitRate, cacheSavedPct: saved } = insight
  // Null means that a figure is not available. A saving of 0 or less hides the line as well, while
  // a hit rate of 0 alone would not.
  if (hitRate === null || saved === null || saved <= 0) return null
  return (
    <p className="qc-ctx-row">
      <b>{t('缓存省费')}</b>
      <small>· {t('命中率 {pct}%', { pct: hitRate })}</small>
      <TermHint
        text={t(
          '这段对话反复发送的旧内容里被服务商缓存认出的部分（即「命中」）按折扣价计费。省费比例是与完全不命中相比少花的输入费用，由服务端按价目计算。',
        )}
      />
      <span className="is-gold">{t('约 {pct}%', { pct: saved })}</span>
    </p>
  )
}
