import type { ApiKey, ApiKeyInput } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { formatDateTime } from '../../../shell/kit/format'
import { Field, TextInput } from '../../../shell/kit/ui'
import { KEY_EXPIRY_EDIT_CHOICES } from '../keyFields'
import type { ShownKeys } from '../list/shownKeys'
import type { ModelShelfDesk } from '../useModelShelf'
import { useSheetSubject } from '../useSheetSubject'
import { IpAllowListField, RpmField } from './AccessFields'
import { ExpiryChoices } from './ExpiryChoices'
import { KeyFormSheet } from './KeyFormSheet'
import { formOfKey, keyPatch, readKeyForm } from './keyForm'
import { LimitFields } from './LimitFields'
import { ModelGroupRadioList } from './ModelGroupRadioList'
import { RestrictedModelsPicker } from './RestrictedModelsPicker'
import { useKeyForm } from './useKeyForm'

const MAX_NAME = 64

interface EditApiKeySheetProps {
  /** Open while there is one. */
  readonly target: ApiKey | null
  readonly onClose: () => void
  readonly shelf: ModelShelfDesk
  /** Learns of the change also when the user has left meanwhile. */
  readonly shown: ShownKeys
  readonly onUpdated: () => void
}

export function EditApiKeySheet({ target, ...props }: EditApiKeySheetProps) {
  const { subject: apiKey, visit } = useSheetSubject(target)
  return apiKey && <EditSheet key={visit} {...props} apiKey={apiKey} open={target !== null} />
}

interface EditSheetProps extends Omit<EditApiKeySheetProps, 'target'> {
  readonly apiKey: ApiKey
  readonly open: boolean
}

function EditSheet({ apiKey, open, onClose, shelf, shown, onUpdated }: EditSheetProps) {
  const { t } = useI18n()
  const { apiKeys } = useApi()
  const form = useKeyForm(formOfKey(apiKey), shelf)
  const { values, change, fault } = form
  const save = useAction({
    send: async (patch: Partial<ApiKeyInput>) => shown.put(await apiKeys.update(apiKey.id, patch)),
    onDone: onUpdated,
    inline: true,
    isRepeatable: true,
  })

  const submit = () => {
    const { fields, fault } = readKeyForm(values, '名称不能为空')
    if (fault) form.setFault(fault)
    else save.run(keyPatch(apiKey, values, fields, shelf.groupList !== null))
  }

  const expiryHint = () => {
    if (apiKey.status === 'expired') return t('这把 Key 已过期，选择新的有效期后立即恢复可用')
    if (!apiKey.expiresAt) return t('当前为永久有效；选择天数从现在起计算')
    return t('当前有效期至 {time}；选择天数从现在起重新计算', { time: formatDateTime(apiKey.expiresAt) })
  }
  return (
    <KeyFormSheet
      open={open}
      onClose={onClose}
      title={t('编辑 API Key')}
      dirty={form.isDirty}
      submitText={t('保存')}
      onSubmit={submit}
      busy={save.busy}
      error={save.error}
      fault={fault}
    >
      <Field label={t('名称')} error={fault.name && t(fault.name)}>
        <TextInput maxLength={MAX_NAME} value={values.name} onChange={name => change({ name })} />
      </Field>
      <ModelGroupRadioList groupList={shelf.groupList} value={values.groupId} onPick={form.pickGroup} />
      <RestrictedModelsPicker shelf={shelf} form={form} startsOpen={values.models.length > 0} />
      <LimitFields form={form} hint={t('改动保存后立即生效；日限额按北京时间零点重置')} />
      <ExpiryChoices
        choices={KEY_EXPIRY_EDIT_CHOICES}
        value={values.expiry}
        onChange={expiry => change({ expiry })}
        hint={expiryHint()}
      />
      <RpmField form={form} />
      <IpAllowListField form={form} />
    </KeyFormSheet>
  )
}
