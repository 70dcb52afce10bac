import { useId, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Checkbox, Field, FieldError, PasswordInput, Switch, TextArea, TextInput } from '../../ui'
import { Line, Tile } from './Tile'

export function Fields() {
  const { t } = useI18n()
  const agreementErrorId = useId()
  const [name, setName] = useState('')
  const [password, setPassword] = useState('12345678')
  const [isRemembered, setIsRemembered] = useState(true)
  const [agrees, setAgrees] = useState(false)
  const [isOn, setIsOn] = useState(true)
  return (
    <Tile title="Field · FieldError · TextInput · PasswordInput · TextArea · Checkbox · Switch">
      <Field label={t('昵称')}>
        <TextInput value={name} onChange={setName} placeholder={t('昵称需为 1–24 个字符')} />
      </Field>
      <Field label={t('邀请码')} hint={t('邀请码已从链接自动填入，可直接注册')}>
        <TextInput value="QC-GUESTS-4817" onChange={() => {}} disabled />
      </Field>
      <Field label={t('密码')} error={password.length < 10 ? t('密码至少 10 位') : null}>
        <PasswordInput value={password} onChange={setPassword} autoComplete="new-password" />
      </Field>
      <Field label={t('说明')}>
        <TextArea value={name} onChange={setName} />
      </Field>
      <div className="qc-field">
        <Checkbox
          checked={agrees}
          onChange={setAgrees}
          aria-invalid={agrees ? undefined : true}
          aria-describedby={agrees ? undefined : agreementErrorId}
        >
          {t('我已阅读并同意')}
          {t('《用户协议》')}
          {t('与')}
          {t('《隐私政策》')}
        </Checkbox>
        {!agrees && (
          <FieldError id={agreementErrorId}>{t('请先勾选同意《用户协议》与《隐私政策》')}</FieldError>
        )}
      </div>
      <Line>
        <Checkbox checked={isRemembered} onChange={setIsRemembered}>
          {t('记住账号')}
        </Checkbox>
        <Switch checked={isOn} onChange={setIsOn} label={t('联网搜索')} />
        <Switch checked={!isOn} onChange={on => setIsOn(!on)} label={t('联网搜索')} small />
        <Switch checked onChange={() => {}} label={t('联网搜索')} disabled />
      </Line>
    </Tile>
  )
}
