import { useEffect, useRef } from 'react'
import type { UpstreamBalance } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { endsAttempts, toApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import {
  BusyButton,
  ConflictDialog,
  Dialog,
  Field,
  Form,
  PasswordInput,
  TextInput,
  useToast,
} from '../../../shell/kit/ui'
import { ChoiceField } from '../../shared/ChoiceField'
import { QuietLabel } from '../../shared/QuietLabel'
import { useCheckedEditor } from '../../shared/useCheckedEditor'
import {
  BALANCE_FIELDS,
  balanceFormOf,
  CURRENCIES,
  checkBalanceForm,
  EMPTY_UPSTREAM_BALANCE_FORM,
  type UpstreamBalanceForm,
} from './balanceForm'
import { findBalanceKind, isRelayKind, UPSTREAM_BALANCE_KINDS } from './balanceKinds'
import type { UpstreamBalances } from './useUpstreamBalances'

const NAME_MAX = 32
const NOTE_MAX = 64
const FORM_ID = 'upstream-balance'

/** In drafts. */
export const BALANCE_EDITOR = 'upstream-balance'

interface BalanceEditorProps {
  /** Null for a new one. */
  readonly source: UpstreamBalance | null
  readonly balances: UpstreamBalances
  /** Saved or given up. */
  readonly onClose: () => void
}

/** Registers a source, or changes what is known of it. Open while it is mounted. */
export function BalanceEditor({ source, balances, onClose }: BalanceEditorProps) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const isNew = source === null
  const keys = balances.saveKeys[isNew ? 'create' : 'update']
  const editor = useCheckedEditor({
    name: BALANCE_EDITOR,
    keys,
    // The suppliers may be read anew meanwhile.
    stored: source && (balances.sources?.find(({ id }) => id === source.id) ?? source),
    idOf: ({ id }) => id,
    formOf: source => (source ? balanceFormOf(source) : EMPTY_UPSTREAM_BALANCE_FORM),
    fields: BALANCE_FIELDS,
    unkept: ['credential'],
    read: async ({ id }) => (await admin.upstreamBalances()).find(source => source.id === id),
    check: checkBalanceForm,
    async send(input, { now, keyFor }) {
      const key = keyFor(input)
      try {
        return await (now
          ? admin.updateUpstreamBalance(now.id, input, key)
          : admin.createUpstreamBalance(input, key))
      } catch (failure) {
        // Under its key a refusal would only be repeated.
        if (endsAttempts(toApiError(failure))) keys.forget()
        throw failure
      }
    },
    onSaved(saved) {
      balances.adopt(saved)
      toast(t(isNew ? '已添加' : '已保存'))
      onClose()
    },
    inline: () => false,
  })
  const { form, change, busy, faultyField } = editor
  const isRelay = isRelayKind(form.kind)

  const fields = useRef<HTMLFormElement>(null)
  useEffect(() => {
    // Until the save has ended no field takes the focus.
    if (busy || !faultyField) return
    fields.current?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
  }, [faultyField, busy])

  const textOf = (field: keyof UpstreamBalanceForm) => ({
    value: form[field],
    invalid: faultyField === field,
    onChange: (text: string) => change({ [field]: text }),
    className: 'is-sm',
    autoComplete: 'off',
  })

  return (
    <Dialog
      open
      onClose={() => {
        editor.giveUp()
        onClose()
      }}
      title={t(isNew ? '添加上游账户' : '编辑上游账户')}
      width={520}
      className="is-editor"
      dirty={editor.isChanged}
      closeDisabled={busy}
      footer={
        <BusyButton type="submit" form={FORM_ID} variant="primary" block busy={busy}>
          {t(isNew ? '添加' : '保存')}
        </BusyButton>
      }
    >
      <Form ref={fields} id={FORM_ID} className="qc-upstream-form" onSubmit={editor.save}>
        <fieldset disabled={busy}>
          <Field className="qc-admin-field" label={t('名称')}>
            <TextInput
              {...textOf('name')}
              maxLength={NAME_MAX}
              placeholder={t('例如 kkai / DeepSeek 官方')}
            />
          </Field>
          <ChoiceField
            label={t('类型')}
            options={UPSTREAM_BALANCE_KINDS.map(({ kind, label }) => ({ value: kind, label: t(label) }))}
            value={form.kind}
            onChange={kind => change({ kind, currency: findBalanceKind(kind)?.currency ?? form.currency })}
            hint={t(
              '中转站账号仅读取明确的账号余额；Key限额不能代表采购账户余额；官方地址内置；手填不自动拉取',
            )}
          />
          {isRelay && (
            <Field className="qc-admin-field" label={t('接入地址')}>
              <TextInput {...textOf('baseUrl')} type="url" placeholder="https://api.example.com" />
            </Field>
          )}
          {form.kind !== 'manual' && (
            <Field className="qc-admin-field" label={t('wcon.apiKeyField')}>
              <PasswordInput
                {...textOf('credential')}
                // Browsers fill a saved password into any other field of this type.
                autoComplete="new-password"
                placeholder={isNew ? 'sk-…' : t('留空 = 不修改')}
              />
            </Field>
          )}
          <div className="qc-admin-pair">
            <Field
              className="qc-admin-field"
              label={<QuietLabel text={t(form.kind === 'manual' ? '余额' : '余额（手动校准，可空）')} />}
            >
              <TextInput {...textOf('amount')} inputMode="decimal" placeholder={t('留空未知')} />
            </Field>
            <ChoiceField
              label={t('币种')}
              options={CURRENCIES.map(({ value, label }) => ({
                value,
                label: t(label),
                disabled: isRelay && value !== 'UNIT',
              }))}
              value={isRelay ? 'UNIT' : form.currency}
              onChange={currency => change({ currency })}
            />
          </div>
          <Field
            className="qc-admin-field"
            label={<QuietLabel text={t('每1单位实际充值价（人民币，可空）')} />}
            hint={t('只用于余额折算；不清楚请留空，不改变模型售价。')}
          >
            <TextInput
              {...textOf('cnyPerUnit')}
              inputMode="decimal"
              placeholder={t('例如 Bob 0.25；BotCF 1')}
            />
          </Field>
          {form.kind === 'newapi-account' && (
            <Field
              className="qc-admin-field"
              label={<QuietLabel text={t('每1站内单位对应quota数（可空）')} />}
            >
              <TextInput
                {...textOf('quotaPerUnit')}
                inputMode="decimal"
                placeholder={t('例如 500000；仅在供应商确认后填写')}
              />
            </Field>
          )}
          <Field className="qc-admin-field" label={<QuietLabel text={t('备注（可空）')} />}>
            <TextInput {...textOf('note')} maxLength={NOTE_MAX} />
          </Field>
        </fieldset>
      </Form>
      <ConflictDialog conflict={editor.conflict} />
    </Dialog>
  )
}
