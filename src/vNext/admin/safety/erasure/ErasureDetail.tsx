import { useEffect, useRef } from 'react'
import type { ErasureRequest } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../../shell/kit/format'
import { Button, FieldError } from '../../../shell/kit/ui'
import { useUnsent } from '../../shared/useUnsent'
import { ClaimStep } from './ClaimStep'
import { ErasureReview } from './ErasureReview'
import { isClaimable, isExecutable } from './erasureRules'
import { Fact } from './Fact'
import { HANDLING_FORM, openForm } from './handlingForm'
import type { ErasureDesk } from './useErasureDesk'

interface ErasureDetailProps {
  readonly request: ErasureRequest
  /** Who is looking. */
  readonly userId: string
  readonly desk: ErasureDesk
}

/** Who deals with a request and when; then what would be erased, and the last word about it. */
export function ErasureDetail({ request, userId, desk }: ErasureDetailProps) {
  const { t } = useI18n()
  const { form, change } = useUnsent(HANDLING_FORM, openForm(request), request.id)
  const { completedAt, lastError } = request
  const { policy, isBusy } = desk
  // Somebody else may have taken it over, or finished it, since the review was opened.
  const mayExecute = isExecutable(request, userId)
  const reviewed = form.isReviewing && mayExecute ? policy : undefined
  const isInReview = reviewed !== undefined
  const section = useRef<HTMLElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step has its own height, and its own buttons.
  useEffect(() => {
    section.current?.scrollIntoView?.({ block: 'nearest' })
    // The button that led here is gone, and the focus with it.
    if (document.activeElement === document.body) section.current?.focus({ preventScroll: true })
  }, [isInReview])

  const handling = { request, desk, form, onChange: change }
  return (
    <section ref={section} tabIndex={-1} className="qc-erasures-detail" aria-label={t('注销处理详情')}>
      <div>
        <h2>{t('注销处理详情')}</h2>
        <dl>
          <Fact name={t('处理负责人')}>{request.ownerUserId ?? t('尚未领取')}</Fact>
          <Fact name={t('身份验证时间')}>{formatDateTime(request.identityVerifiedAt)}</Fact>
          {completedAt && (
            <Fact name={t('完成时间')}>
              <span role="status">{formatDateTime(completedAt)}</span>
            </Fact>
          )}
        </dl>
        {lastError && <FieldError>{lastError}</FieldError>}
      </div>
      {reviewed ? (
        <ErasureReview {...handling} policy={reviewed} />
      ) : (
        <div className="qc-erasures-steps">
          {isClaimable(request) && <ClaimStep {...handling} userId={userId} />}
          {mayExecute && (
            <Button
              small
              variant="text-danger"
              disabled={isBusy || !policy}
              onClick={() => handling.onChange({ isReviewing: true })}
            >
              {t(request.status === 'assigned' ? '核对删除范围' : '核对并重试清理')}
            </Button>
          )}
        </div>
      )}
    </section>
  )
}
