import { type ReactNode, useEffect, useRef } from 'react'
import type { ApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Banner, BusyButton, Form, Sheet } from '../../../shell/kit/ui'
import type { KeyFormFault } from './keyForm'
import './keyForm.css'

interface KeyFormSheetProps {
  readonly open: boolean
  readonly onClose: () => void
  readonly title: string
  readonly dirty?: boolean
  /** What the main button says. */
  readonly submitText: string
  readonly onSubmit: () => void
  readonly busy: boolean
  readonly error: ApiError | null
  readonly fault: KeyFormFault
  readonly children: ReactNode
}

export function KeyFormSheet({
  open,
  onClose,
  title,
  dirty = false,
  submitText,
  onSubmit,
  busy,
  error,
  fault,
  children,
}: KeyFormSheetProps) {
  const { t } = useI18n()
  const form = useRef<HTMLFormElement>(null)

  // The field with the fault may be far above the button that was pressed.
  useEffect(() => {
    if (Object.keys(fault).length === 0) return
    form.current?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
  }, [fault])

  // What had the focus was switched off while the request ran.
  useEffect(() => {
    if (error) form.current?.querySelector<HTMLElement>('[type="submit"]')?.focus()
  }, [error])

  return (
    <Sheet open={open} onClose={onClose} title={title} dirty={dirty} closeDisabled={busy}>
      <Form ref={form} className="qc-keyform" onSubmit={onSubmit}>
        {/* What is typed while the request runs would be lost. */}
        <fieldset disabled={busy}>{children}</fieldset>
        <div className="qc-sheet-do">
          {error && (
            <Banner
              tone="danger"
              action={
                error.retryable && (
                  <button type="button" className="is-action" onClick={onSubmit}>
                    {t('重试')}
                  </button>
                )
              }
            >
              {error.message}
            </Banner>
          )}
          <BusyButton type="submit" variant="primary" busy={busy}>
            {submitText}
          </BusyButton>
        </div>
      </Form>
    </Sheet>
  )
}
