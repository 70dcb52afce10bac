/*
 * Renders a small note about a model's conditional fallback, or nothing when there is none. The
 * visible text gives the scope, and the hover title gives supplier and limits.
 */
import type { ConditionalFallback } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { NO_VALUE } from '../../../shell/kit/format'
import './supply.css'

interface ConditionalFallbackNoteProps {
  readonly fallback?: ConditionalFallback | null | undefined
}

/** Says that a second supplier stands behind a model, but only for some requests. */
export function ConditionalFallbackNote({ fallback }: ConditionalFallbackNoteProps) {
  const { t } = useI18n()
  if (!fallback) return null
  const { protocols, supplier, maxWireBytes, maxOutputTokens, streamRestriction } = fallback
  // The first wording needs a list of exactly one protocol, "responses"; any other list is spelled
  // out, joined by slashes.
  const scope =
    protocols.length === 1 && protocols[0] === 'responses'
      ? t('仅 Responses 短文本备用，App 聊天仍为单上游')
      : t('受限短文本备用：{protocols}', { protocols: protocols.join(' / ') })
  // A limit of null or undefined shows as NO_VALUE, while 0 would show as 0.
  const title = t(
    '{supplier} · 请求体最多 {bytes} 字节 · 最大输出 {tokens} token；仅主线明确拒收时尝试一次',
    { supplier, bytes: maxWireBytes ?? NO_VALUE, tokens: maxOutputTokens ?? NO_VALUE },
  )
  return (
    <small className="qc-admin-fallback" title={title}>
      {scope}
      {streamRestriction === 'responses_stream_only' && ` · ${t('仅流式请求')}`}
    </small>
  )
}
