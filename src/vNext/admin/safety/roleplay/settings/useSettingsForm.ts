import { useCallback, useMemo } from 'react'
import type { RoleplaySettings } from '../../../../core/api/types'
import { useLocalChanges } from '../../../../shell/kit/data/useLocalChanges'

/** What is typed over the settings; whenever these arrive anew, the form is filled from them again. */
export function useSettingsForm<Form extends object>(
  settings: RoleplaySettings,
  formOf: (settings: RoleplaySettings) => Form,
): readonly [form: Form, change: (patch: Partial<Form>) => void] {
  const stored = useMemo(() => formOf(settings), [settings, formOf])
  const [form = stored, changeForm] = useLocalChanges(stored)
  const change = useCallback(
    (patch: Partial<Form>) => changeForm(form => ({ ...form, ...patch })),
    [changeForm],
  )
  return [form, change]
}
