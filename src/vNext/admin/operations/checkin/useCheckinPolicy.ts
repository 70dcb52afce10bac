import { useState } from 'react'
import type { CheckinConfig, CheckinConfigInput } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { translate } from '../../../core/i18n/translate'
import { useAction } from '../../../shell/kit/data/useAction'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useToast } from '../../../shell/kit/ui'
import {
  type CheckinField,
  type CheckinForm,
  checkCheckinForm,
  checkinConfigToForm,
  rebaseCheckinForm,
  revisionPatch,
} from './checkinForm'

/** The form over the configuration that it was filled from. */
interface Editing {
  readonly form: CheckinForm
  readonly server: CheckinConfig
  /** What was typed has been put onto a newer configuration, and is to be looked at again. */
  readonly isRebased: boolean
}

interface Fault {
  /** Shown as it is. */
  readonly text: string
  readonly field?: CheckinField
}

const CONFLICTS = {
  CHECKIN_CONFIG_CONFLICT: '配置已被其他管理员修改，你的输入已保留',
  CHECKIN_REVISION_REQUIRED: '配置版本缺失，请刷新后重试',
} as const satisfies Record<string, string>

type Conflict = keyof typeof CONFLICTS

const isConflict = (code: string): code is Conflict => Object.hasOwn(CONFLICTS, code)

export type CheckinPolicyState = ReturnType<typeof useCheckinPolicy>

export function useCheckinPolicy() {
  const api = useApi()
  const toast = useToast()
  const read = useAsyncResource(() => api.admin.checkinConfig(), [api], { keepDataOnError: true })
  const [delivered, setDelivered] = useState<CheckinConfig>()
  const [editing, setEditing] = useState<Editing | null>(null)
  const [conflict, setConflict] = useState<Conflict | null>(null)
  const [fault, setFault] = useState<Fault | null>(null)

  const adopt = (next: Editing) => {
    setEditing(next)
    setConflict(null)
    setFault(null)
  }

  if (read.data && read.data !== delivered) {
    const server = read.data
    setDelivered(server)
    adopt({
      server,
      form: editing ? rebaseCheckinForm(editing.form, editing.server, server) : checkinConfigToForm(server),
      isRebased: editing !== null && editing.server.revision !== server.revision,
    })
  }

  const store = useAction({
    send: (patch: CheckinConfigInput) => api.admin.updateCheckinConfig(patch),
    onDone: server => {
      adopt({ server, form: checkinConfigToForm(server), isRebased: false })
      toast(translate('已保存，立即生效'))
      read.reload()
    },
    onFail: ({ code, message }) => {
      setConflict(isConflict(code) ? code : null)
      setFault({ text: message })
      return true
    },
  })

  const isBusy = store.busy || read.status === 'loading'

  const save = () => {
    if (isBusy || !editing || conflict) return
    const checked = checkCheckinForm(editing.form)
    if ('fault' in checked) {
      setFault({ text: translate(checked.fault), field: checked.field })
    } else if (!editing.server.revision) {
      setConflict('CHECKIN_REVISION_REQUIRED')
      setFault({ text: translate(CONFLICTS.CHECKIN_REVISION_REQUIRED) })
    } else {
      setFault(null)
      store.run(revisionPatch(checked.policy, editing.server))
    }
  }

  const edit = (change: Partial<CheckinForm>) =>
    setEditing(current => current && { ...current, form: { ...current.form, ...change } })

  return {
    read,
    editing,
    /** A text key. */
    conflict: conflict && CONFLICTS[conflict],
    fault,
    isBusy,
    isSaving: store.busy,
    setEnabled: (enabled: boolean) => edit({ enabled }),
    type: (field: CheckinField, text: string) => {
      edit({ [field]: text })
      setFault(null)
    },
    save,
  }
}
