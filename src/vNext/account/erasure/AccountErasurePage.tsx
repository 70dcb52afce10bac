import { useRef, useState } from 'react'
import type { ErrorCode } from '../../core/api/errorCodes'
import type { ErasureInput, ErasureState, ErasureStatus } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import type { ApiError } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { isInDoubt } from '../../shell/kit/data/doubt'
import { useAction } from '../../shell/kit/data/useAction'
import { useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { useIssued } from '../../shell/kit/data/useIssued'
import { useLatest } from '../../shell/kit/data/useLatest'
import { useLocalChanges } from '../../shell/kit/data/useLocalChanges'
import { routeHref } from '../../shell/kit/routing/route'
import {
  Banner,
  BusyButton,
  Button,
  ConfirmDialog,
  LeaveGuard,
  Loaded,
  PageHeader,
  Screen,
  Skeleton,
} from '../../shell/kit/ui'
import { ErasureForm } from './ErasureForm'
import { ErasurePolicyCard } from './ErasurePolicyCard'
import { ErasureProgressCard } from './ErasureProgressCard'
import { ErasureReceiptCard } from './ErasureReceiptCard'
import type { HeldReceipt } from './erasureReceipt'
import './erasure.css'

const OPEN: readonly ErasureStatus[] = ['pending', 'assigned', 'erasing', 'failed']
const CANCELLABLE: readonly ErasureStatus[] = ['pending', 'assigned']
/** The request is no longer what this page shows: another tab or an administrator has moved it on. */
const OUTDATED: readonly ErrorCode[] = ['ERASURE_ALREADY_REQUESTED', 'ERASURE_STATE_CONFLICT']

/** Asks for the account to be erased, and hands out the receipt that outlives it. */
export function AccountErasurePage() {
  const { t } = useI18n()
  const api = useApi()
  const timesFiled = useRef(0)
  const load = async (): Promise<ErasureState> => {
    const before = timesFiled.current
    const answer = await api.accountErasure.get()
    // An answer from before the request would take its receipt out of sight.
    return before === timesFiled.current ? answer : (shown.current ?? answer)
  }
  const state = useAsyncResource(load, [api], { keepDataOnError: true })
  const [erasure, change] = useLocalChanges(state.data)
  const shown = useLatest(erasure)
  const request = erasure?.request ?? null
  // There again after a sign-in that ran out, until it is saved or given up.
  const [unsaved, setUnsaved] = useIssued<HeldReceipt>('erasure-receipt')
  const [held, setHeld] = useState(unsaved)
  const hold = (receipt: HeldReceipt | null) => {
    setUnsaved(receipt)
    setHeld(receipt)
  }
  const [isAsking, setIsAsking] = useState(false)
  const [cancelledId, setCancelledId] = useState<string | null>(null)
  if (request?.status === 'cancelled' && request.id !== cancelledId) setCancelledId(request.id)

  const { reload } = state
  const onFail = ({ code }: ApiError) => {
    setIsAsking(false)
    if (OUTDATED.includes(code)) reload()
    return false
  }

  const file = useAction({
    send: (input: ErasureInput, key) => api.accountErasure.request(input, key),
    onDone: ({ request, receiptToken, policy }) => {
      timesFiled.current += 1
      change(() => ({ request, policy }))
      hold({ requestId: request.id, token: receiptToken })
    },
    // Sent again with the same key after a lost answer, it still brings the receipt.
    key: { name: 'account-erasure', life: 'unchanged' },
    // Whoever has taken a request back means another one, also with the same words.
    scope: cancelledId,
    onFail,
    inline: true,
  })
  const cancel = useAction({
    send: (requestId: string) => api.accountErasure.cancel(requestId),
    onDone: ({ request }) => {
      change(now => ({ ...now, request }))
      hold(null)
      setIsAsking(false)
      // A refresh that began before would show the request as open again.
      reload()
    },
    onFail,
    inline: true,
  })

  const clearErrors = () => {
    file.clearError()
    cancel.clearError()
  }
  const submit = (input: ErasureInput) => {
    clearErrors()
    file.run(input)
  }
  const refresh = () => {
    clearErrors()
    reload()
  }

  const withdraw = () => {
    if (!request) return
    clearErrors()
    cancel.run(request.id)
  }
  const isOpen = request !== null && OPEN.includes(request.status)
  // The page may hear only from a new reading that a request was taken back, or another one filed.
  const isOver = request !== null && (request.id !== held?.requestId || request.status === 'cancelled')
  const receipt = isOver ? null : held
  // Filed, but the answer that had the receipt was lost: the same form brings it.
  const isReceiptLost = isOpen && !receipt && (file.busy || (file.error !== null && isInDoubt(file.error)))
  const isBusy = file.busy || cancel.busy
  const isSaved = unsaved === null
  const mayLeave = !isBusy && (receipt === null || isSaved)
  const error = file.error ?? (request?.status === 'cancelled' ? null : cancel.error)
  return (
    <Screen
      width="narrow"
      className="qc-erasure"
      header={<PageHeader title={t('注销账号')} {...(mayLeave && { back: '/me' })} />}
    >
      <Loaded state={state} skeleton={<Skeleton height={530} narrowHeight={632} radius={16} />}>
        {() =>
          erasure && (
            <>
              {request && <ErasureProgressCard request={request} />}
              {receipt && (
                <ErasureReceiptCard receipt={receipt} isSaved={isSaved} onSaved={() => setUnsaved(null)} />
              )}
              <ErasurePolicyCard policy={erasure.policy} />
              {error && (
                <Banner tone="danger">
                  {isReceiptLost
                    ? t('申请已提交，但没有收到回执。再提交一次即可取回，不会重复申请。')
                    : error.message}
                </Banner>
              )}
              {(request === null || request.status === 'cancelled' || isReceiptLost) && (
                <ErasureForm busy={isBusy} onSubmit={submit} />
              )}
              {isOpen && (
                <div className="qc-erasure-do">
                  <BusyButton
                    variant="ghost"
                    busy={state.status === 'loading'}
                    disabled={isBusy}
                    onClick={refresh}
                  >
                    {t('刷新进度')}
                  </BusyButton>
                  {CANCELLABLE.includes(request.status) && (
                    <Button variant="ghost" disabled={isBusy} onClick={() => setIsAsking(true)}>
                      {t('取消注销申请')}
                    </Button>
                  )}
                </div>
              )}
              {isOpen && !receipt && !isReceiptLost && (
                <p className="qc-hint">{t('若回执已遗失，可在开始执行前取消申请后重新申请并保存新回执。')}</p>
              )}
            </>
          )
        }
      </Loaded>
      {mayLeave && (
        <a className="qc-erasure-lookup" href={routeHref('/account-erasure-receipt', { from: 'me' })}>
          {t('注销回执查询')}
        </a>
      )}
      <ConfirmDialog
        open={isAsking}
        title={t('取消注销申请？')}
        message={t('取消后账号继续保留。需要注销时可重新申请。')}
        confirmText="取消申请"
        pending={cancel.busy}
        onConfirm={withdraw}
        onCancel={() => setIsAsking(false)}
      />
      <LeaveGuard
        // A question asked while the request was on its way must not turn into one about the receipt under the finger.
        key={isBusy ? 'request' : 'receipt'}
        held={!mayLeave}
        title={t(isBusy ? '处理中' : '请现在保存注销回执')}
        message={t(
          isBusy
            ? '正在提交，现在离开会看不到结果和回执。'
            : '回执密钥只在本次提交后显示。注销后无法登录，请保存编号和密钥以查询最终结果。',
        )}
        confirmText="仍要离开"
        onLeave={() => setUnsaved(null)}
      />
    </Screen>
  )
}
