import { useState } from 'react'
import type { ChangeEmailInput } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { loadRememberedAccount, rememberAccount } from '../../core/session/account'
import { useAction } from '../../shell/kit/data/useAction'
import { BusyButton, Button, Field, Form, PasswordInput, TextInput, useToast } from '../../shell/kit/ui'
import { isSixDigits, isValidEmail } from '../signin/accountRules'
import { EmailCodeField } from '../signin/EmailCodeField'
import { useEmailCode } from '../signin/useEmailCode'
import { type FieldCodes, useFieldFaults } from './fieldFaults'
import { changedRecord, expectOwnRecord } from './ownRecord'
import { type PanelProps, useTold } from './panelProps'
import { RowFold } from './RowFold'

const EMPTY = { address: '', code: '', password: '' }
type Rebind = typeof EMPTY

const FIELD_OF_REFUSAL: FieldCodes<keyof Rebind> = {
  EMAIL_CODE_INVALID: 'code',
  EMAIL_EXISTS: 'address',
  INVALID_ACCOUNT: 'address',
  WRONG_PASSWORD: 'password',
  PASSWORD_REQUIRED: 'password',
}

export function EmailRebindPanel({ isOpen, onToggle, onWritten, onSending, onChanged }: PanelProps) {
  const { t } = useI18n()
  const api = useApi()
  const { store } = useSession()
  const toast = useToast()
  const [rebind, setRebind] = useState(EMPTY)
  const faults = useFieldFaults(FIELD_OF_REFUSAL)
  const values = Object.values(rebind)
  useTold(isOpen && values.some(Boolean), onWritten)

  const code = useEmailCode({
    purpose: 'rebind',
    sentTexts: {
      plain: '验证码已发到新邮箱，请查收（也看看垃圾箱）',
      withMinutes: '验证码已发到新邮箱，请查收（也看看垃圾箱），{m} 分钟内有效',
    },
    onRefused: error => {
      if (!faults.take(error)) faults.show('code', error.message)
      return true
    },
  })
  const change = useAction({
    send: async (input: ChangeEmailInput, key) => {
      const takeOver = expectOwnRecord(store)
      if (!takeOver) return false
      const answer = api.auth.changeEmail(input, key)
      const changed = await changedRecord(api, answer, now => now.email === input.newEmail)
      if (!(await takeOver(changed))) return false
      if (loadRememberedAccount()) rememberAccount(input.newEmail)
      toast(t('邮箱已换绑，其他设备已下线，之后请用新邮箱登录'))
      return true
    },
    onDone: isChanged => {
      if (!isChanged) return
      setRebind(EMPTY)
      code.reset()
      onToggle(false)
      onChanged()
    },
    key: { name: 'change-email', life: 'unchanged' },
    onFail: faults.take,
  })

  useTold(change.busy, onSending)

  const edit = (field: keyof Rebind) => (text: string) => {
    setRebind(written => ({ ...written, [field]: text }))
    faults.clear()
    // The code went to the former address.
    if (field === 'address') code.reset()
  }
  const fold = () => {
    setRebind({ ...EMPTY, address: rebind.address })
    faults.clear()
    onToggle(false)
  }
  const requestCode = () => {
    faults.clear()
    if (isValidEmail(rebind.address)) void code.send(rebind.address)
    else faults.show('address', t('请输入有效的新邮箱地址'))
  }
  const submit = () => {
    if (!values.every(Boolean)) return
    if (!isValidEmail(rebind.address)) return faults.show('address', t('请输入有效的新邮箱地址'))
    if (!isSixDigits(rebind.code)) return faults.show('code', t('请填写 6 位验证码'))
    faults.clear()
    change.run({
      newEmail: rebind.address.trim().toLowerCase(),
      code: rebind.code,
      currentPassword: rebind.password,
    })
  }

  return (
    <RowFold
      title={t('换绑邮箱')}
      note={t('验证码发到新邮箱，换绑后用新邮箱登录')}
      open={isOpen}
      onToggle={() => onToggle(!isOpen)}
      disabled={change.busy}
    >
      <Form onSubmit={submit}>
        <Field label={t('新邮箱')} error={faults.textAt('address')}>
          <TextInput
            type="email"
            autoComplete="email"
            placeholder={t('要换绑到的邮箱地址')}
            value={rebind.address}
            onChange={edit('address')}
          />
        </Field>
        <EmailCodeField
          value={rebind.code}
          onChange={edit('code')}
          error={faults.textAt('code')}
          code={code}
          onRequest={requestCode}
        />
        <Field
          label={t('当前密码')}
          error={faults.textAt('password')}
          hint={t('换绑成功后，其他设备会自动退出登录')}
        >
          <PasswordInput
            autoComplete="current-password"
            placeholder={t('验证是本人操作')}
            value={rebind.password}
            onChange={edit('password')}
          />
        </Field>
        <div className="qc-rowfold-do">
          <Button variant="ghost" small disabled={change.busy} onClick={fold}>
            {t('取消')}
          </Button>
          <BusyButton
            type="submit"
            variant="primary"
            small
            busy={change.busy}
            disabled={!values.every(Boolean)}
          >
            {t('确认换绑')}
          </BusyButton>
        </div>
      </Form>
    </RowFold>
  )
}
