import { useId } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { BUILD_SETTINGS, IS_DEMO } from '../../core/settings'
import { Banner, Checkbox, Field, FieldError, PasswordInput, Skeleton, TextInput } from '../../shell/kit/ui'
import { AuthScreen, FormFailure, LegalLinks, LoginLink, SubmitButton } from './AuthScreen'
import { EmailCodeField } from './EmailCodeField'
import type { RegisterErrors } from './registerForm'
import { useRegistration } from './useRegistration'

export function RegisterPage() {
  const { t } = useI18n()
  const agreementErrorId = useId()
  const { form, edit, errors, failure, isBusy, usesMail, isPrefilled, emailCode, requestCode, register } =
    useRegistration()
  const errorOf = (name: keyof RegisterErrors) => errors[name] && t(errors[name])
  const isPolicyKnown = usesMail !== null
  const { publicHost } = BUILD_SETTINGS

  return (
    <AuthScreen
      isInner
      slogan={t('当前为邀请制注册')}
      onSubmit={register}
      isBusy={isBusy}
      foot={
        <span>
          {t('已有账号？')}
          <LoginLink>{t('直接登录')}</LoginLink>
        </span>
      }
    >
      <Field
        label={t('邀请码')}
        error={errorOf('inviteCode')}
        hint={
          <>
            {t(IS_DEMO ? '示例邀请码：QC-GUESTS-4817' : '请输入你收到的邀请码')}
            {isPrefilled && (
              <span className="qc-auth-prefilled">{t('邀请码已从链接自动填入，可直接注册')}</span>
            )}
          </>
        }
      >
        <TextInput
          value={form.inviteCode}
          onChange={edit('inviteCode')}
          placeholder="QC-XXXX-XXXX"
          autoCapitalize="characters"
          autoComplete="off"
          spellCheck={false}
        />
      </Field>
      <p className="qc-hint">
        {t('没有邀请码？')}
        {publicHost ? (
          <a className="qc-link" href={`${publicHost}/`} target="_blank" rel="noopener">
            {t('可联系推荐你的朋友获取，或到官网查看获取方式')}
          </a>
        ) : (
          t('可联系推荐你的朋友获取')
        )}
      </p>
      {isPolicyKnown ? (
        <Field
          label={t(usesMail ? '邮箱' : '账号')}
          error={errorOf('account')}
          hint={usesMail && t('用于登录与找回密码')}
        >
          <TextInput
            type={usesMail ? 'email' : 'text'}
            value={form.account}
            onChange={edit('account')}
            placeholder={t(usesMail ? '你的邮箱地址' : '用户名或邮箱')}
            autoComplete={usesMail ? 'email' : 'username'}
            autoCapitalize="none"
            autoCorrect="off"
            spellCheck={false}
          />
        </Field>
      ) : (
        <div className="qc-field" aria-busy="true">
          <span className="qc-label">{t('账号')}</span>
          <Skeleton height={44} radius={12} />
        </div>
      )}
      {usesMail && (
        <EmailCodeField
          value={form.emailCode}
          onChange={edit('emailCode')}
          error={errorOf('emailCode')}
          code={emailCode}
          onRequest={requestCode}
        />
      )}
      <Field label={t('密码')} error={errorOf('password')} hint={!errors.password && t('至少 10 位')}>
        <PasswordInput
          value={form.password}
          onChange={edit('password', 'confirmation')}
          placeholder={t('设置登录密码')}
          autoComplete="new-password"
        />
      </Field>
      <Field label={t('确认密码')} error={errorOf('confirmation')}>
        <PasswordInput
          value={form.confirmation}
          onChange={edit('confirmation')}
          placeholder={t('再输入一遍密码')}
          autoComplete="new-password"
        />
      </Field>
      <Field label={t('昵称（可选）')}>
        <TextInput
          value={form.displayName}
          onChange={edit('displayName')}
          placeholder={t('给自己起个名字')}
          maxLength={24}
          autoComplete="nickname"
        />
      </Field>
      <div className="qc-field">
        <Checkbox
          checked={form.agrees}
          onChange={edit('agrees')}
          aria-invalid={errors.agrees ? true : undefined}
          aria-describedby={errors.agrees && agreementErrorId}
        >
          <span>
            {t('我已阅读并同意')}
            <LegalLinks />
          </span>
        </Checkbox>
        {errors.agrees && <FieldError id={agreementErrorId}>{t(errors.agrees)}</FieldError>}
      </div>
      <FormFailure error={failure} />
      {isPolicyKnown && !usesMail && (
        <Banner>{t('用户名账号无法自助找回密码，注册后建议在「账号与安全」绑定邮箱')}</Banner>
      )}
      <SubmitButton
        label={t('注册并登录')}
        busyText={isBusy ? t('注册中…') : isPolicyKnown ? null : t('加载中…')}
      />
    </AuthScreen>
  )
}
