import { useState } from 'react'
import type { ApiKeyBatchInput, ApiKeyWithSecret } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { API_ERROR_CODES, createApiError, isApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { isInDoubt, readAgainInDoubt } from '../../../shell/kit/data/doubt'
import { plainFields } from '../../../shell/kit/data/mergeChanges'
import { useAction } from '../../../shell/kit/data/useAction'
import { useDraftedForm } from '../../../shell/kit/data/useDraftedForm'
import { Field, Fold, TextInput } from '../../../shell/kit/ui'
import { KEY_EXPIRY_CHOICES } from '../keyFields'
import { withoutSecret } from '../list/keyBackend'
import type { ShownKeys } from '../list/shownKeys'
import type { ModelShelfDesk } from '../useModelShelf'
import { IpAllowListField, RpmField } from './AccessFields'
import { ExpiryChoices } from './ExpiryChoices'
import { KeyFormSheet } from './KeyFormSheet'
import { askForKeys, NEW_KEY_FORM, newKeyFingerprint, newKeyInput, readKeyForm } from './keyForm'
import { LimitFields } from './LimitFields'
import { ModelGroupRadioList } from './ModelGroupRadioList'
import { RestrictedModelsPicker } from './RestrictedModelsPicker'
import { useKeyForm } from './useKeyForm'

const MAX_NAME = 64
const FIELDS = plainFields(NEW_KEY_FORM)

interface Wish {
  readonly input: ApiKeyBatchInput
  /** When it was asked for first; tells it from others that have no answer yet. */
  readonly at: number
}

interface CreateApiKeySheetProps {
  readonly open: boolean
  readonly onClose: () => void
  readonly shelf: ModelShelfDesk
  /** Learns of the keys also when the user has left meanwhile. */
  readonly shown: ShownKeys
  readonly onCreated: (keys: readonly ApiKeyWithSecret[]) => void
}

/** What is typed stays until a key has come of it, also when the sheet is closed or the page goes away under it. */
export function CreateApiKeySheet({ open, onClose, shelf, shown, onCreated }: CreateApiKeySheetProps) {
  const { t } = useI18n()
  const { apiKeys } = useApi()
  const {
    edited: { form: values },
    change: write,
    keys: actionKeys,
  } = useDraftedForm({ name: 'key-create', id: null, fields: FIELDS, open: () => NEW_KEY_FORM })
  const form = useKeyForm(values, write, shelf)
  const { change, fault } = form
  const [isAdvancedOpen, setIsAdvancedOpen] = useState(false)

  const create = useAction({
    send: async ({ input, at }: Wish) => {
      const keys = await make(input, String(at))
      actionKeys.succeeded(String(at))
      write(({ unanswered }) => ({
        ...NEW_KEY_FORM,
        unanswered: unanswered.filter(asked => asked.at !== at),
      }))
      shown.add(keys.map(withoutSecret))
      return keys
    },
    onDone: keys => {
      setIsAdvancedOpen(false)
      onCreated(keys)
    },
    inline: true,
    isRepeatable: true,
    scope: open,
  })
  const close = () => {
    // Where no answer came, keys may have been made since the list was read again.
    if (create.error && isInDoubt(create.error)) readAgainInDoubt()
    onClose()
  }

  const submit = () => {
    if (create.busy) return
    const { fields, fault } = readKeyForm(values, '请给这把 Key 起个名字（比如它用在哪个软件）')
    if (fault) {
      form.setFault(fault)
      if (fault.rpm || fault.ips) setIsAdvancedOpen(true)
      return
    }
    const unanswered = askForKeys(values.unanswered, newKeyFingerprint(values, fields))
    const [{ at }] = unanswered
    write({ unanswered })
    create.run({ input: newKeyInput(values, fields, at), at })
  }

  return (
    <KeyFormSheet
      open={open}
      onClose={close}
      title={t('创建 API Key')}
      submitText={t('创建')}
      onSubmit={submit}
      busy={create.busy}
      error={create.error}
      fault={fault}
    >
      <Field
        label={t('名称')}
        error={fault.name && t(fault.name)}
        hint={!fault.name && t('建议按软件分 Key，泄漏时可以只停用受影响的一把')}
      >
        <TextInput
          maxLength={MAX_NAME}
          placeholder={t('例如 工作电脑 / 自动化脚本')}
          value={values.name}
          onChange={name => change({ name })}
        />
      </Field>
      <ModelGroupRadioList groupList={shelf.groupList} value={values.groupId} onPick={form.pickGroup} />
      <LimitFields
        form={form}
        hint={t(
          '日限额按北京时间零点重置；额度用完后的调用会被拒绝，不影响其他 Key。注意：单次调用花多少要等上游返回才知道，所以最后几笔在途请求可能让消费略微超出限额，超出金额会记在「使用日志」里',
        )}
      />
      <ExpiryChoices
        choices={KEY_EXPIRY_CHOICES}
        value={values.expiry}
        onChange={expiry => change({ expiry })}
      />
      <Field
        label={t('数量')}
        error={fault.count && t(fault.count)}
        hint={!fault.count && t('一次最多 20 把；账号活跃 Key 总数上限 20 把')}
      >
        <TextInput inputMode="numeric" value={values.count} onChange={count => change({ count })} />
      </Field>
      <Fold title={t('高级设置')} open={isAdvancedOpen} onToggle={setIsAdvancedOpen}>
        <RestrictedModelsPicker shelf={shelf} form={form} />
        <RpmField form={form} />
        <IpAllowListField form={form} />
      </Fold>
    </KeyFormSheet>
  )

  async function make(input: ApiKeyBatchInput, target: string): Promise<readonly ApiKeyWithSecret[]> {
    const keys = await send(input, target)
    const left = keys.filter(({ id }) => !shown.wasRemoved(id))
    if (left.length > 0 || keys.length === 0) return left
    // Made by an attempt whose answer was lost, found in the list and deleted: whoever asks again wants new ones.
    actionKeys.succeeded(target)
    return send(input, target)
  }

  async function send(input: ApiKeyBatchInput, target: string): Promise<readonly ApiKeyWithSecret[]> {
    const { count, ...single } = input
    const key = actionKeys.keyFor(target, input)
    if (count === 1) return [await apiKeys.create(single, key)]
    try {
      return (await apiKeys.createBatch(input, key)).items
    } catch (error) {
      throw isApiError(error) && error.code === API_ERROR_CODES.NOT_FOUND ? batchUnsupported() : error
    }
  }

  function batchUnsupported() {
    const message = t('当前服务端还不支持批量创建，请把数量改为 1 逐把创建，或等服务端升级后再试')
    return createApiError({ code: API_ERROR_CODES.NOT_FOUND, message })
  }
}
