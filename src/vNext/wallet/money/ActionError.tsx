import type { ApiError } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, FieldError } from '../../shell/kit/ui'
import './actionError.css'

interface ActionErrorProps {
  readonly error: ApiError | null
  readonly onRetry: () => void
}

/** Why money did not move, and the way to try once more where that may help. */
export function ActionError({ error, onRetry }: ActionErrorProps) {
  const { t } = useI18n()
  if (!error) return null
  return (
    <div className="qc-moneyerror">
      <FieldError>{error.message}</FieldError>
      {error.retryable && (
        <Button variant="ghost" small onClick={onRetry}>
          {t('重试')}
        </Button>
      )}
    </div>
  )
}
