import { useRef, useState } from 'react'
import type { ChangePasswordInput } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { isInDoubt } from '../../shell/kit/data/doubt'
import { useAction } from '../../shell/kit/data/useAction'
import { BusyButton, Button, Field, Form, PasswordInput, useToast } from '../../shell/kit/ui'
import { MIN_PASSWORD_LENGTH } from '../signin/accountRules'
import { type FieldCodes, useFieldFaults } from './fieldFaults'
import { expectOwnRecord } from './ownRecord'
import { type PanelProps, useTold } from './panelProps'
import { RowFold } from './RowFold'

const EMPTY = { current: '', next: '', repeated: '' }
type Passwords = typeof EMPTY

const FIELD_OF_REFUSAL: FieldCodes<keyof Passwords> = {
  WRONG_PASSWORD: 'current',
  INVALID_PASSWORD: 'next',
}

export function PasswordChangePanel({ isOpen, onToggle, onWritten, onSending, onChanged }: PanelProps) {
  const { t } = useI18n()
  const api = useApi()
  const { user, store } = useSession()
  const toast = useToast()
  const [passwords, setPasswords] = useState(EMPTY)
  const faults = useFieldFaults(FIELD_OF_REFUSAL)
  useTold(isOpen && Object.values(passwords).some(Boolean), onWritten)

  /** An earlier attempt had no answer. */
  const mayBeChanged = useRef(false)
  const change = useAction({
    send: async (input: ChangePasswordInput, key) => {
      const takeOver = expectOwnRecord(store)
      if (!takeOver) return false
      const { revokedSessions: n, ...changed } = await api.auth.changePassword(input, key)
      if (!(await takeOver(changed))) return false
      toast(n > 0 ? t('密码已修改，已下线其他 {n} 台设备', { n }) : t('密码已修改'))
      return true
    },
    onDone: isChanged => {
      if (!isChanged) return
      fold()
      onChanged()
    },
    key: { name: 'change-password', life: 'unchanged' },
    onFail: error => {
      if (isInDoubt(error)) mayBeChanged.current = true
      if (error.code !== 'WRONG_PASSWORD' || !mayBeChanged.current) return faults.take(error)
      faults.show('current', t('当前密码不对。刚才那次修改可能已经生效，请试试当时填的新密码'))
      return true
    },
  })

  useTold(change.busy, onSending)

  const edit = (field: keyof Passwords) => (text: string) => {
    setPasswords(written => ({ ...written, [field]: text }))
    faults.clear()
  }
  const fold = () => {
    setPasswords(EMPTY)
    faults.clear()
    onToggle(false)
  }
  const submit = () => {
    const fault = firstFault(passwords)
    if (fault) return faults.show(fault[0], t(fault[1]))
    faults.clear()
    change.run({ currentPassword: passwords.current, newPassword: passwords.next })
  }

  return (
    <RowFold
      title={t('修改密码')}
      note={t('改密后其他设备需要重新登录')}
      open={isOpen}
      onToggle={() => onToggle(!isOpen)}
      disabled={change.busy}
    >
      <Form onSubmit={submit}>
        {/* Tells the browser's password store whose password this is. */}
        <input type="text" autoComplete="username" value={user?.email ?? ''} readOnly hidden />
        <Field label={t('当前密码')} error={faults.textAt('current')}>
          <PasswordInput
            autoComplete="current-password"
            value={passwords.current}
            onChange={edit('current')}
          />
        </Field>
        <Field label={t('新密码（至少 10 位）')} error={faults.textAt('next')}>
          <PasswordInput autoComplete="new-password" value={passwords.next} onChange={edit('next')} />
        </Field>
        <Field label={t('确认新密码')} error={faults.textAt('repeated')}>
          <PasswordInput autoComplete="new-password" value={passwords.repeated} onChange={edit('repeated')} />
        </Field>
        <div className="qc-rowfold-do">
          <Button variant="ghost" small disabled={change.busy} onClick={fold}>
            {t('取消')}
          </Button>
          <BusyButton type="submit" variant="primary" small busy={change.busy}>
            {t('确认修改')}
          </BusyButton>
        </div>
      </Form>
    </RowFold>
  )
}

/** The first thing that is wrong, as a text key. */
function firstFault({ current, next, repeated }: Passwords): [keyof Passwords, string] | null {
  if (!current) return ['current', '请输入当前密码']
  if (next.length < MIN_PASSWORD_LENGTH) return ['next', '新密码至少 10 位']
  if (next === current) return ['next', '新密码不能与当前密码相同']
  return next === repeated ? null : ['repeated', '两次输入的新密码不一致']
}
