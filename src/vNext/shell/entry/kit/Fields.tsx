/*
 * Gathers the form controls in one tile: a form with labelled fields, a toolbar, an agreement with
 * its error, and a line of checkboxes and switches. Everything lives in local state and submitting
 * does nothing. Several controls share one piece of state, so typing or choosing in one place
 * shows in the others.
 */
import { useId, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import {
  Checkbox,
  DateInput,
  Field,
  FieldError,
  Fold,
  Form,
  PasswordInput,
  SearchInput,
  Select,
  Switch,
  TextArea,
  TextInput,
} from '../../kit/ui'
import { Line, Tile } from './Tile'

/**
 * Each entry is both the stored value and the key given to `t`, so the choice survives a change of
 * language. `as const` lets the type of `kind` be derived from this list.
 */
const KINDS = ['充值', '消费', '其他'] as const

export function Fields() {
  const { t } = useI18n()
  // Ties the checkbox to its error text through `aria-describedby`. The error is rendered only
  // while `agrees` is false, so the attribute is dropped together with it and does not point to a
  // missing element.
  const agreementErrorId = useId()
  // Feeds the nickname, the text area and the search box at once. The counter shows its length
  // against 24; nothing in this component cuts longer text.
  const [name, setName] = useState('')
  const [kind, setKind] = useState<(typeof KINDS)[number]>('充值')
  const [day, setDay] = useState('2027-03-14')
  // Eight characters, two short of the ten that the field asks for, so its error is visible from
  // the start and goes away with the tenth.
  const [password, setPassword] = useState('12345678')
  const [isRemembered, setIsRemembered] = useState(true)
  const [agrees, setAgrees] = useState(false)
  // The second switch shows the opposite: turning it on calls `setIsOn(false)`, which turns the
  // first one off. The third is fixed.
  const [isOn, setIsOn] = useState(true)
  return (
    <Tile title="Form · Field · inputs · Select · DateInput · SearchInput · Fold · Checkbox · Switch">
      <Form onSubmit={() => {}}>
        <Field label={t('昵称')}>
          <TextInput value={name} onChange={setName} placeholder={t('昵称需为 1–24 个字符')} />
        </Field>
        <Field label={t('邀请码')} hint={t('邀请码已从链接自动填入，可直接注册')}>
          <TextInput value="QC-GUESTS-4817" onChange={() => {}} disabled />
        </Field>
        <Field label={t('密码')} error={password.length < 10 ? t('密码至少 10 位') : null}>
          <PasswordInput value={password} onChange={setPassword} autoComplete="new-password" />
        </Field>
        <Field label={t('说明')} count={[name.length, 24]}>
          <TextArea value={name} onChange={setName} />
        </Field>
        <Field label={t('类型')}>
          <Select
            value={kind}
            onChange={setKind}
            options={KINDS.map(value => ({ value, label: t(value) }))}
          />
        </Field>
        <Fold title={t('更多')}>
          <Field label={t('时间')}>
            <DateInput value={day} onChange={setDay} />
          </Field>
        </Fold>
      </Form>
      <div className="qc-toolbar">
        <SearchInput label={t('搜索')} value={name} onChange={setName} />
        <Select
          caption={t('类型')}
          value={kind}
          onChange={setKind}
          options={KINDS.map(value => ({ value, label: t(value) }))}
        />
      </div>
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
