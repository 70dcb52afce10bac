import { useState } from 'react'
import type { ErasureReceipt, ErasureReceiptRef } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { onlyReading } from '../../shell/kit/data/doubt'
import { useAction } from '../../shell/kit/data/useAction'
import { sanitizeNextPath } from '../../shell/kit/routing/route'
import { useHashRoute } from '../../shell/kit/routing/useHashRoute'
import {
  Banner,
  BusyButton,
  Card,
  Field,
  Form,
  PageHeader,
  PasswordInput,
  Screen,
  TextInput,
} from '../../shell/kit/ui'
import { ErasurePolicyCard } from './ErasurePolicyCard'
import { ErasureProgressCard } from './ErasureProgressCard'
import './erasure.css'

const NO_INPUT: ErasureReceiptRef = { requestId: '', receiptToken: '' }

/** How far an erasure has come, for whoever holds its receipt: the account itself may be gone. */
export function ErasureReceiptPage() {
  const { t } = useI18n()
  const api = useApi()
  // Whoever comes from the page that files the request is signed in, and wants back to it.
  const { query } = useHashRoute()
  const isFromErasure = query.get('from') === 'me'
  const [input, setInput] = useState(NO_INPUT)
  const [found, setFound] = useState<ErasureReceipt | null>(null)
  const lookUp = useAction({
    send: (receipt: ErasureReceiptRef) => onlyReading(api.accountErasure.receipt(receipt)),
    onDone: setFound,
    inline: true,
  })

  const wanted = { requestId: input.requestId.trim(), receiptToken: input.receiptToken.trim() }
  const isComplete = wanted.requestId !== '' && wanted.receiptToken !== ''
  const write = (field: keyof ErasureReceiptRef) => (text: string) => {
    setInput(now => ({ ...now, [field]: text }))
    setFound(null)
  }
  const submit = () => {
    if (!isComplete) return
    setFound(null)
    lookUp.run(wanted)
  }
  return (
    <Screen
      width="narrow"
      header={
        <PageHeader
          title={t('注销回执查询')}
          {...(isFromErasure
            ? { back: '/me/erasure' }
            : { back: '/login', backLabel: '返回登录', next: sanitizeNextPath(query.get('next')) })}
        />
      }
    >
      <Card>
        <Form onSubmit={submit}>
          <p className="qc-hint">
            {t('无需登录。请使用申请时保存的编号和回执密钥查询，密钥不会写入网址或本机存储。')}
          </p>
          <Field label={t('申请编号')}>
            <TextInput
              required
              autoComplete="off"
              autoCapitalize="none"
              spellCheck={false}
              disabled={lookUp.busy}
              value={input.requestId}
              onChange={write('requestId')}
            />
          </Field>
          <Field label={t('回执密钥')}>
            <PasswordInput
              required
              autoComplete="off"
              disabled={lookUp.busy}
              value={input.receiptToken}
              onChange={write('receiptToken')}
            />
          </Field>
          {lookUp.error && <Banner tone="danger">{lookUp.error.message}</Banner>}
          <BusyButton type="submit" variant="primary" block busy={lookUp.busy} disabled={!isComplete}>
            {t('查询回执')}
          </BusyButton>
        </Form>
      </Card>
      {found && (
        <>
          <ErasureProgressCard request={found.request} />
          <ErasurePolicyCard policy={found.policy} />
        </>
      )}
    </Screen>
  )
}
