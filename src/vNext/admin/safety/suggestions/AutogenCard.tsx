/*
 * Shows the state of automatic generation, with a switch for the daily run and a button that
 * starts one batch now. The status is loaded from the API; switching and generating are separate
 * actions, each with its own idempotency key, and both reload the status when done. A finished
 * batch also tells the page through onGenerated, so that the pool can be loaded again. If the
 * status is refused, the card is not drawn at all.
 */
import { Sparkles } from 'lucide-react'
import { useState } from 'react'
import type { SuggestionAutogenRun } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { BusyButton, Card, Loaded, Skeleton, Switch, useToast } from '../../../shell/kit/ui'
import { refusalOf } from '../../shared/refusal'
import './autogenCard.css'

interface AutogenCardProps {
  /** New chips may be in the pool. */
  readonly onGenerated: () => void
}

/** The machine that adds a few chips of the season every day. */
export function AutogenCard({ onGenerated }: AutogenCardProps) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  // Used for more than display: its enabled value sets what the switch asks for next and is the
  // scope of the switch's key.
  const status = useAsyncResource(() => admin.suggestionAutogenStatus(), [admin])
  // The counts of a batch started from this card. They are not part of the loaded status and are
  // gone when the card is unmounted.
  const [lastRun, setLastRun] = useState<SuggestionAutogenRun | null>(null)

  const turn = useAction({
    // Sends the wanted state rather than "turn it over", so the same request arriving twice ends
    // in the same state.
    send: (enabled: boolean, key) => admin.setSuggestionAutogenEnabled(enabled, key),
    // The toast goes by the value that was sent; the switch itself moves only when the reloaded
    // status says so.
    onDone: (_, enabled) => {
      toast(t(enabled ? '自动生成已开启' : '自动生成已关闭'))
      status.reload()
    },
    key: { name: 'suggestion-autogen', life: 'answer' },
    // The switch may have moved: another press would turn it back.
    isRepeatable: false,
    // Turned the other way, it is another wish with another key.
    scope: status.data?.enabled,
  })
  const generate = useAction<void, SuggestionAutogenRun>({
    send: (_, key) => admin.runSuggestionAutogen(key),
    onDone: run => {
      // This press started nothing, so there are no counts to show and no new chips to fetch.
      // Without the return, the card would report 0 for each count that is missing.
      if (run.status === 'already_running') {
        toast(t('已有一轮生成在跑，稍后刷新查看结果'))
        return
      }
      // Counts absent from the answer are shown as 0 below.
      setLastRun(run)
      onGenerated()
      status.reload()
    },
    key: { name: 'suggestion-autogen-run', life: 'answer' },
  })

  // Has to stay below the hooks: React needs the same hooks in the same order on each render, also
  // when nothing is drawn.
  if (refusalOf(status)) return null
  return (
    <Card className="qc-autogen" aria-label={t('自动生成')}>
      <Loaded state={status} skeleton={<Skeleton height={56} radius={12} />}>
        {({ enabled, lastSuccessDay, autoActiveCount }) => (
          <>
            <header>
              <div>
                <h2>{t('按节令自动补充')}</h2>
                <p>{t('开启后每日自动生成少量应景推荐语（带过期窗口，到期自动下架）；关掉即全线停止')}</p>
              </div>
              <Switch
                label={t('自动生成推荐语')}
                checked={enabled}
                disabled={turn.busy}
                // What it shows while it loads may be out of date.
                onChange={() => status.status === 'ready' && turn.run(!enabled)}
              />
            </header>
            <footer>
              <ul>
                <li>{t('最近成功：{day}', { day: lastSuccessDay ?? t('还没跑过') })}</li>
                <li>{t('自动条目在池：{n} 条', { n: autoActiveCount })}</li>
                {lastRun && (
                  <li role="status">
                    {t('新增 {a} · 过滤 {b} · 下架 {c}', {
                      a: lastRun.inserted ?? 0,
                      b: lastRun.filtered ?? 0,
                      c: lastRun.retired ?? 0,
                    })}
                  </li>
                )}
              </ul>
              <BusyButton
                small
                busy={generate.busy}
                busyText={t('生成中…')}
                onClick={() => {
                  // Clears the earlier counts first. If this run fails or another is already
                  // going, old numbers would otherwise look like its result.
                  setLastRun(null)
                  generate.run()
                }}
              >
                <Sparkles size={15} className="qc-icon" />
                {t('立即生成一批')}
              </BusyButton>
            </footer>
          </>
        )}
      </Loaded>
    </Card>
  )
}
