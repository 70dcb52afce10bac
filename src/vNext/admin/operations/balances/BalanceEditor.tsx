import { useEffect, useRef, useState } from 'react'
import type { UpstreamBalanceCurrency, UpstreamBalanceKind } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BusyButton, Dialog, Field, Form, PasswordInput, TextInput, useToast } from '../../../shell/kit/ui'
import { ChoiceField } from '../../shared/ChoiceField'
import { QuietLabel } from '../../shared/QuietLabel'
import { balanceFormOf, checkBalanceForm, type UpstreamBalanceForm } from './balanceForm'
import { findBalanceKind, isRelayKind, UPSTREAM_BALANCE_KINDS } from './balanceKinds'
import type { UpstreamBalances } from './useUpstreamBalances'

const NAME_MAX = 32
const NOTE_MAX = 64
const FORM_ID = 'upstream-balance'

/** The labels are text keys. */
const CURRENCIES = [
  { value: 'CNY', label: '¥' },
  { value: 'USD', label: '$' },
  { value: 'UNIT', label: '站内' },
] as const satisfies readonly { value: UpstreamBalanceCurrency; label: string }[]

interface BalanceEditorProps {
  readonly initial: UpstreamBalanceForm
  readonly balances: UpstreamBalances
  readonly onClose: () => void
}

/** Registers a source, or changes what is known of it. Open while it is mounted. */
export function BalanceEditor({ initial, balances, onClose }: BalanceEditorProps) {
  const { t } = useI18n()
  const toast = useToast()
  const { sources, save } = balances
  const previous = sources?.find(({ id }) => id === initial.id) ?? null
  // The suppliers may be read anew meanwhile: only what was typed stands against it.
  const known = previous ? balanceFormOf(previous) : initial
  const [typed, setTyped] = useState<Partial<UpstreamBalanceForm>>({})
  const form = { ...known, ...typed }
  const [faultyField, setFaultyField] = useState<keyof UpstreamBalanceForm | null>(null)
  const fields = useRef<HTMLFormElement>(null)
  const isNew = form.id === null
  const isRelay = isRelayKind(form.kind)

  useEffect(() => {
    if (faultyField) fields.current?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
  }, [faultyField])

  const edit = (change: Partial<UpstreamBalanceForm>) => {
    setTyped(current => ({ ...current, ...change }))
    setFaultyField(null)
  }
  const chooseKind = (kind: UpstreamBalanceKind) =>
    edit({ kind, currency: findBalanceKind(kind)?.currency ?? form.currency })

  const submit = () => {
    const checked = checkBalanceForm(form, previous)
    if ('payload' in checked) {
      save.run({ id: form.id, payload: checked.payload })
      return
    }
    setFaultyField(checked.field)
    toast(t(checked.fault))
  }

  const textOf = (field: keyof UpstreamBalanceForm) => ({
    value: form[field] ?? '',
    invalid: faultyField === field,
    onChange: (text: string) => edit({ [field]: text }),
    className: 'is-sm',
    autoComplete: 'off',
  })

  return (
    <Dialog
      open
      onClose={onClose}
      title={t(isNew ? '添加上游账户' : '编辑上游账户')}
      width={520}
      className="is-editor"
      dirty={JSON.stringify(form) !== JSON.stringify(known)}
      closeDisabled={save.busy}
      footer={
        <BusyButton type="submit" form={FORM_ID} variant="primary" block busy={save.busy}>
          {t(isNew ? '添加' : '保存')}
        </BusyButton>
      }
    >
      <Form ref={fields} id={FORM_ID} className="qc-upstream-form" onSubmit={submit}>
        <fieldset disabled={save.busy}>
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
            onChange={chooseKind}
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
              onChange={currency => edit({ currency })}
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
    </Dialog>
  )
}
