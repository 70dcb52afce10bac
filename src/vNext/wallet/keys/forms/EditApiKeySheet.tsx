import type { ApiKey } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { API_ERROR_CODES, createApiError, httpStatusMessage } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useEditor } from '../../../shell/kit/data/useEditor'
import { formatDateTime } from '../../../shell/kit/format'
import { ConflictDialog, Field, TextInput } from '../../../shell/kit/ui'
import { useSheetSubject } from '../../../shell/kit/ui/modal/useSheetAbout'
import { KEY_EXPIRY_EDIT_CHOICES } from '../keyFields'
import type { ShownKeys } from '../list/shownKeys'
import type { ModelShelfDesk } from '../useModelShelf'
import { IpAllowListField, RpmField } from './AccessFields'
import { ExpiryChoices } from './ExpiryChoices'
import { KeyFormSheet } from './KeyFormSheet'
import { formOfKey, KEY_EDITOR, type KeyForm, keyPatch, readKeyForm, sharedKeyFields } from './keyForm'
import { LimitFields } from './LimitFields'
import { ModelGroupRadioList } from './ModelGroupRadioList'
import { RestrictedModelsPicker } from './RestrictedModelsPicker'
import { useKeyForm } from './useKeyForm'

const MAX_NAME = 64
const CONFLICT = { code: API_ERROR_CODES.CONFLICT, status: 409 } as const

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
  const groupsVisible = shelf.groupList !== null
  const editor = useEditor({
    name: KEY_EDITOR,
    stored: apiKey,
    idOf: ({ id }) => id,
    formOf: key => formOfKey(key ?? apiKey),
    fields: sharedKeyFields(shelf),
    read: async ({ id }) => (await apiKeys.list()).find(key => key.id === id),
    send: async ({ form, now }) => {
      const { fields } = read(form)
      // What another tab has written, this one may not understand.
      if (!fields) throw createApiError({ ...CONFLICT, message: httpStatusMessage(CONFLICT.status) })
      const patch = keyPatch(now ?? apiKey, form, fields, groupsVisible)
      shown.put(await apiKeys.update(apiKey.id, patch))
    },
    onSaved: onUpdated,
  })
  const form = useKeyForm(editor.form, editor.change, shelf)
  const { values, change, fault } = form

  const submit = () => {
    const { fault } = read(values)
    if (fault) form.setFault(fault)
    else editor.save()
  }

  const expiryHint = () => {
    if (apiKey.status === 'expired') return t('这把 Key 已过期，选择新的有效期后立即恢复可用')
    if (!apiKey.expiresAt) return t('当前为永久有效；选择天数从现在起计算')
    return t('当前有效期至 {time}；选择天数从现在起重新计算', { time: formatDateTime(apiKey.expiresAt) })
  }
  return (
    <KeyFormSheet
      open={open}
      onClose={() => {
        editor.giveUp()
        onClose()
      }}
      title={t('编辑 API Key')}
      dirty={editor.isChanged}
      submitText={t('保存')}
      onSubmit={submit}
      busy={editor.busy}
      error={editor.error}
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
      <ConflictDialog conflict={editor.conflict} />
    </KeyFormSheet>
  )
}

const read = (form: KeyForm) => readKeyForm(form, '名称不能为空')
