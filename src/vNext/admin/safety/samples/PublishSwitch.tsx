import { createContext, useContext } from 'react'
import type { AdminVideoSample } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Switch } from '../../../shell/kit/ui'
import type { usePublishing } from './usePublishing'

type Publishing = Pick<ReturnType<typeof usePublishing>, 'isBusy' | 'press'>

/** Reaches the switches in the rows, whose columns are made once. */
export const PublishingContext = createContext<Publishing>({
  isBusy: true,
  press: () => {},
})

/** Moves when the backend has answered. */
export function PublishSwitch({ sample }: { readonly sample: AdminVideoSample }) {
  const { t } = useI18n()
  const { isBusy, press } = useContext(PublishingContext)
  return (
    <Switch
      small
      label={t('上架开关：{title}', { title: sample.title })}
      checked={sample.status === 'published'}
      disabled={isBusy}
      onChange={() => press(sample)}
    />
  )
}
