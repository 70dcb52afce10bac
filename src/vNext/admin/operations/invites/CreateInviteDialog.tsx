import type { AdminModelGroup, Invite } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { AsyncResourceState } from '../../../shell/kit/data/useAsyncResource'
import { Banner, Field, Loaded, TextInput } from '../../../shell/kit/ui'
import { CreationDialog, useCreation } from '../../shared/CreationDialog'
import { ExpiryField } from '../../shared/ExpiryField'
import { ModelGroupChecklist } from '../../shared/modelGroups'
import { QuietLabel } from '../../shared/QuietLabel'
import { EMPTY_INVITE_FORM, MAX_CODE_LENGTH, MAX_LABEL_LENGTH, readNewInviteForm } from './newInviteForm'

/** In idempotency keys and drafts. */
export const INVITE_CREATION = 'invite-create'

interface CreateInviteDialogProps {
  /** Those that can be chosen. */
  readonly groups: AsyncResourceState<readonly AdminModelGroup[]>
  readonly onClose: () => void
  /** The only chance to keep the code. */
  readonly onIssued: (invite: Invite) => void
  readonly onCreated: (invite: Invite) => void
}

export function CreateInviteDialog({ groups, onClose, onIssued, onCreated }: CreateInviteDialogProps) {
  const { t } = useI18n()
  const api = useApi()
  const creation = useCreation({
    name: INVITE_CREATION,
    start: EMPTY_INVITE_FORM,
    check: readNewInviteForm,
    async send(input, key) {
      const invite = await api.admin.createInvite(input, key)
      // A backend that does not repeat the code was given it here.
      return { ...invite, code: invite.code ?? input.code ?? null }
    },
    onIssued,
    onCreated,
  })
  const { form, change } = creation

  return (
    <CreationDialog creation={creation} title={t('新建大众邀请码')} submitText={t('创建')} onClose={onClose}>
      <Banner tone="warn">
        {t(
          '注意：用大众码注册不发注册礼金、也不产生首充返利（两者只随个人码）。拿它做外部推广时，文案别承诺送钱。',
        )}
      </Banner>
      <div className="qc-admin-pair">
        <Field className="qc-admin-field" label={<QuietLabel text={t('标签（用途备注）')} />}>
          <TextInput
            small
            maxLength={MAX_LABEL_LENGTH}
            placeholder={t('如：八月内测批')}
            value={form.label}
            onChange={label => change({ label })}
          />
        </Field>
        <Field className="qc-admin-field" label={<QuietLabel text={t('使用上限（1–10000）')} />}>
          <TextInput
            small
            inputMode="numeric"
            value={form.maxUses}
            onChange={maxUses => change({ maxUses })}
          />
        </Field>
      </div>
      <ExpiryField label="有效期至（留空=长期有效）" value={form} onChange={change} />
      <Field
        className="qc-admin-field"
        label={<QuietLabel text={t('自定义码（可选，如活动口令；留空自动生成）')} />}
      >
        <TextInput
          small
          className="qc-invite-code"
          maxLength={MAX_CODE_LENGTH}
          autoCapitalize="none"
          autoComplete="off"
          spellCheck={false}
          placeholder={t('6–64 位字母 / 数字 / 连字符')}
          value={form.code}
          onChange={code => change({ code })}
        />
      </Field>
      <Field
        className="qc-admin-field"
        label={t('可用分组（已选 {n} 个）', { n: form.groupIds.length })}
        hint={t('不选 = 不限制，可用全部公开分组；用此码注册的用户只能用所选分组内的模型')}
      >
        <Loaded state={groups}>
          {groups => (
            <ModelGroupChecklist
              groups={groups}
              selected={form.groupIds}
              onChange={groupIds => change({ groupIds })}
            />
          )}
        </Loaded>
      </Field>
    </CreationDialog>
  )
}
