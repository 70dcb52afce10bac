import { memo, useEffect, useState } from 'react'
import type { RechargeCode } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../../shell/kit/format'
import { Button, Chip, type ChipTone, Spinner } from '../../../shell/kit/ui'
import { PaidAmountNote } from './PaidAmountNote'
import './rechargeCodeDetail.css'
import type { BatchCodes } from './useBatchCodes'

interface RechargeCodeDetailProps {
  readonly state: BatchCodes
  readonly onRetry: () => void
}

/** The single codes of a batch, masked: who redeemed which. */
export function RechargeCodeDetail({ state, onRetry }: RechargeCodeDetailProps) {
  const { t } = useI18n()
  return (
    <div className="qc-batch-codes">
      {state.status === 'loading' && (
        <p role="status">
          <Spinner size={14} />
          {t('正在加载逐码明细')}
        </p>
      )}
      {state.status === 'failed' && (
        <p role="alert">
          {state.error.message || t('加载失败')}
          <Button variant="ghost" small onClick={onRetry}>
            {t('重试')}
          </Button>
        </p>
      )}
      {state.status === 'ready' && (
        <>
          <CodeLines codes={state.codes} />
          <p>
            {t('码面只显示前 8 后 4——服务端只存哈希、明文本就不可回查；核对用户报来的码时比对前后缀即可。')}
          </p>
        </>
      )}
    </div>
  )
}

const LINES_AT_ONCE = 30

/**
 * All lines are on the page, so that the browser's own search finds a code that a user reports. A thousand of
 * them at once would hold the page up: they come in portions, the first of which fills the box.
 */
function CodeLines({ codes }: { readonly codes: readonly RechargeCode[] }) {
  const { t } = useI18n()
  const [count, setCount] = useState(LINES_AT_ONCE)
  const isWhole = count >= codes.length
  useEffect(() => {
    if (isWhole) return
    const timer = setTimeout(() => setCount(count + LINES_AT_ONCE))
    return () => clearTimeout(timer)
  }, [count, isWhole])

  return (
    <ul aria-label={t('批次内充值码明细')}>
      {codes.slice(0, count).map(code => (
        <CodeLine key={code.id} code={code} />
      ))}
    </ul>
  )
}

const CODE_STATES = {
  redeemed: { label: '已兑换', tone: 'accent' },
  voided: { label: '已作废', tone: 'danger' },
  open: { label: '未兑换', tone: 'neutral' },
} as const satisfies Record<string, { label: string; tone: ChipTone }>

const stateOf = ({ redeemedAt, disabledAt }: RechargeCode) =>
  CODE_STATES[redeemedAt ? 'redeemed' : disabledAt ? 'voided' : 'open']

const CodeLine = memo(({ code }: { readonly code: RechargeCode }) => {
  const { t } = useI18n()
  const { label, tone } = stateOf(code)
  return (
    <li>
      <code className="qc-admin-code">{`${code.prefix}…${code.suffix}`}</code>
      <Chip tone={tone}>{t(label)}</Chip>
      <span>
        {code.redeemedAt && <Redeemer code={code} />}
        <PaidAmountNote {...code} />
      </span>
      {code.redeemedAt && <time dateTime={code.redeemedAt}>{formatDateTime(code.redeemedAt)}</time>}
    </li>
  )
})

function Redeemer({ code }: { readonly code: RechargeCode }) {
  const { redeemedByDisplayName: name, redeemedByEmail: email, redeemedByUserId: id } = code
  return (
    <>
      {name || email || id || '—'}
      {name && email && <small>{email}</small>}
    </>
  )
}
