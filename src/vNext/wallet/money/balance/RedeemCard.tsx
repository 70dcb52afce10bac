import { useState } from 'react'
import { createApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { formatBalance, formatMoney } from '../../../shell/kit/format'
import { BusyButton, Card, isComposing, TextInput, useToast } from '../../../shell/kit/ui'
import { ActionError } from '../ActionError'
import './redeemCard.css'
import { normaliseCode, type Redemption, useRedeemCode } from './redeemCode'

/** Turns a recharge code into balance. */
export function RedeemCard({ onRedeemed }: { readonly onRedeemed: (redemption: Redemption) => void }) {
  const { t } = useI18n()
  const toast = useToast()
  const redeemCode = useRedeemCode()
  const [text, setText] = useState('')
  const [last, setLast] = useState<Redemption | null>(null)
  const { run, busy, error, clearError } = useAction({
    send: (code: string) => {
      if (code) return redeemCode(code)
      throw createApiError({ code: 'VALIDATION', message: t('请输入充值码') })
    },
    onDone: redemption => {
      setLast(redemption)
      setText('')
      toast(t('兑换成功，余额已到账'))
      onRedeemed(redemption)
    },
    inline: true,
    isRepeatable: true,
  })
  const redeem = () => {
    if (busy) return
    setLast(null)
    run(normaliseCode(text))
  }

  return (
    <Card title={t('充值码兑换')}>
      <div className="qc-redeem">
        <TextInput
          value={text}
          onChange={next => {
            setText(next)
            clearError()
          }}
          placeholder={t('输入充值码')}
          aria-label={t('充值码')}
          aria-describedby="redeem-hint"
          invalid={error !== null}
          // Not disabled: that would take the cursor away from a code to be corrected.
          readOnly={busy}
          autoComplete="off"
          autoCapitalize="characters"
          spellCheck={false}
          enterKeyHint="done"
          onKeyDown={event => {
            if (event.key === 'Enter' && !isComposing(event)) redeem()
          }}
        />
        <BusyButton busy={busy} disabled={text.trim() === ''} onClick={redeem}>
          {t('兑换')}
        </BusyButton>
      </div>
      <p id="redeem-hint" className="qc-hint">
        {t('充值码以 QC-R- 开头、共 25 位，大小写不限')}
      </p>
      {last && (
        <p className="qc-redeemed" role="status">
          {t('已到账')} {formatMoney(last.transaction.amountMicrounits, { signed: true })}
          {t('，当前可用余额')} {formatBalance(last.wallet.availableMicrounits)}
        </p>
      )}
      <ActionError error={error} onRetry={redeem} />
    </Card>
  )
}
