import { useEffect } from 'react'
import type { RoleplaySettings, RoleplaySettingsPatch } from '../../../../core/api/types'
import { useApi, useSession } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { changedFields, type SharedFields } from '../../../../shell/kit/data/mergeChanges'
import type { EditorOptions } from '../../../../shell/kit/data/useEditor'
import { useLatest } from '../../../../shell/kit/data/useLatest'
import { useToast } from '../../../../shell/kit/ui'
import { type Checked, useCheckedEditor } from '../../../shared/useCheckedEditor'

interface SectionOptions<Form extends object>
  extends Pick<EditorOptions<RoleplaySettings, Form, RoleplaySettings>, 'onFail'> {
  /** In drafts. */
  readonly name: string
  readonly settings: RoleplaySettings
  readonly formOf: (settings: RoleplaySettings) => Form
  readonly fields: SharedFields<Form>
  readonly check: (form: Form) => Checked<RoleplaySettingsPatch, Form>
  /** Somebody has said yes to the low price that the form holds. */
  readonly isBelowCostAllowed?: (form: Form) => boolean
  /** Reads the settings again. */
  readonly onSaved: () => void
}

/** One section of the settings, saved by itself. What is typed in the others stays. */
export function useSettingsSection<Form extends object>({
  name,
  settings,
  formOf,
  check,
  isBelowCostAllowed,
  onSaved,
  ...options
}: SectionOptions<Form>) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const { user, store } = useSession()
  const editor = useCheckedEditor<RoleplaySettings, Form, RoleplaySettingsPatch, RoleplaySettings>({
    ...options,
    name: 'roleplay-settings',
    stored: settings,
    idOf: () => name,
    formOf: now => formOf(now ?? settings),
    read: () => admin.roleplaySettings(),
    check,
    send: (patch, { form, now }) =>
      admin.updateRoleplaySettings({
        ...changedFields(check(formOf(now ?? settings)).input ?? {}, patch),
        ...(isBelowCostAllowed?.(form) && { allowBelowCost: true }),
      }),
    onSaved: () => {
      toast(t('已保存，实时生效'))
      onSaved()
    },
    inline: () => false,
  })

  // Whoever goes to another page gives up what was typed; a sign-in that runs out does not.
  const latest = useLatest(editor)
  const userId = user?.id
  useEffect(
    () => () => {
      if (store.getUser()?.id === userId) latest.current.giveUp()
    },
    [store, userId, latest],
  )
  return editor
}
