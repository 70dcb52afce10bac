import type { NewRechargeCodeBatch } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Field, TextInput } from '../../../shell/kit/ui'
import { CreationDialog, useCreation } from '../../shared/CreationDialog'
import { ExpiryField } from '../../shared/ExpiryField'
import { QuietLabel } from '../../shared/QuietLabel'
import { derivePriceField, type PriceMode } from './codePrice'
import { MAX_NOTE_LENGTH, openNewCodesForm, readNewCodesForm } from './newCodesForm'

/** In idempotency keys and drafts. */
export const CODES_CREATION = 'codes-create'

interface CreateRechargeCodesDialogProps {
  readonly onClose: () => void
  /** The only chance to keep the codes. */
  readonly onIssued: (batch: NewRechargeCodeBatch) => void
  readonly onCreated: () => void
}

export function CreateRechargeCodesDialog({ onClose, onIssued, onCreated }: CreateRechargeCodesDialogProps) {
  const { t } = useI18n()
  const api = useApi()
  const creation = useCreation({
    name: CODES_CREATION,
    start: openNewCodesForm(),
    check: readNewCodesForm,
    send: (input, key) => api.admin.createRechargeCodes(input, key),
    onIssued,
    onCreated,
  })
  const { form, change } = creation
  const priceField = (mode: PriceMode) => {
    const isTyped = form.priceMode === mode
    return {
      value: isTyped ? form.price : derivePriceField(form.face, form.priceMode, form.price),
      className: isTyped ? undefined : 'qc-codes-derived',
      onChange: (price: string) => change({ priceMode: mode, price }),
    }
  }

  return (
    <CreationDialog creation={creation} title={t('生成充值码')} submitText={t('生成')} onClose={onClose}>
      <div className="qc-admin-pair">
        <Field className="qc-admin-field" label={<QuietLabel text={t('单张面额（元）')} />}>
          <TextInput small inputMode="decimal" value={form.face} onChange={face => change({ face })} />
        </Field>
        <Field className="qc-admin-field" label={<QuietLabel text={t('数量（1–1000）')} />}>
          <TextInput
            small
            inputMode="numeric"
            value={form.quantity}
            onChange={quantity => change({ quantity })}
          />
        </Field>
        <Field className="qc-admin-field" label={<QuietLabel text={t('每码实付（元，可选）')} />}>
          <TextInput small inputMode="decimal" placeholder={t('空＝按面额 1:1')} {...priceField('paid')} />
        </Field>
        <Field className="qc-admin-field" label={<QuietLabel text={t('赠送倍率（可选）')} />}>
          <TextInput
            small
            inputMode="decimal"
            placeholder={t('如 1.04 = 售 50 得 52')}
            {...priceField('multiplier')}
          />
        </Field>
      </div>
      <p className="qc-hint">
        {t(
          '寄售批次按售价填实付（如售 50 得 52 填 50），现金流入与返利基数都按实付算；两格填一格即可，另一格自动算。',
        )}
      </p>
      <ExpiryField label="有效期至" value={form} onChange={change} />
      <Field className="qc-admin-field" label={<QuietLabel text={t('备注（可选）')} />}>
        <TextInput
          small
          maxLength={MAX_NOTE_LENGTH}
          placeholder={t('如：七月内测发放')}
          value={form.note}
          onChange={note => change({ note })}
        />
      </Field>
    </CreationDialog>
  )
}
