import { useState } from 'react'
import type { ErasureInput } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { BusyButton, Card, Checkbox, Field, Form, PasswordInput } from '../../shell/kit/ui'

interface ErasureFormProps {
  readonly busy: boolean
  readonly onSubmit: (input: ErasureInput) => void
}

export function ErasureForm({ busy, onSubmit }: ErasureFormProps) {
  const { t } = useI18n()
  const { user } = useSession()
  const [currentPassword, setCurrentPassword] = useState('')
  const [isAcknowledged, setIsAcknowledged] = useState(false)
  const isComplete = currentPassword !== '' && isAcknowledged
  return (
    <Card>
      <Form onSubmit={() => isComplete && onSubmit({ currentPassword, acknowledgeRetention: true })}>
        {/* Tells the browser's password store whose password this is. */}
        <input type="text" autoComplete="username" value={user?.email ?? ''} readOnly hidden />
        <Field label={t('当前密码')}>
          <PasswordInput
            required
            autoComplete="current-password"
            disabled={busy}
            value={currentPassword}
            onChange={setCurrentPassword}
          />
        </Field>
        <Checkbox checked={isAcknowledged} disabled={busy} onChange={setIsAcknowledged}>
          {t('我已阅读并确认删除与保留范围，理解注销完成后不可恢复。')}
        </Checkbox>
        <p className="qc-hint">
          {t('提交后由管理员领取并安排处理日期。执行前须结清余额和在途请求；尚未开始执行时可取消申请。')}
        </p>
        <BusyButton type="submit" variant="danger" block busy={busy} disabled={!isComplete}>
          {t('验证身份并申请注销')}
        </BusyButton>
      </Form>
    </Card>
  )
}
