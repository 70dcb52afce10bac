import { useState } from 'react'
import type { ReferralConfig, ReferralConfigInput } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useToast } from '../../../shell/kit/ui'
import { type CampaignForm, campaignFormOf, readCampaignForm, rebaseCampaignForm } from './campaignForm'

interface CampaignChange {
  readonly input: ReferralConfigInput
  /** What it replaces: over other settings the same values are another change, with a key of its own. */
  readonly over: ReferralConfig
}

/** The settings as the backend has them, and the form that changes them. */
export function useReferralCampaign() {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const loaded = useAsyncResource(() => api.admin.referralConfig(), [api])
  const [saved, setSaved] = useState<ReferralConfig | null>(null)
  const [form, setForm] = useState<CampaignForm | null>(null)
  const [fault, setFault] = useState<string | null>(null)
  const config = saved ?? loaded.data
  // Once only: what is typed outlives every later load and save.
  if (config && !form) setForm(campaignFormOf(config))

  const save = useAction({
    send: ({ input }: CampaignChange, key) => api.admin.updateReferralConfig(input, key),
    onDone: config => {
      setSaved(config)
      toast(t('已保存，立即生效'))
    },
    key: { name: 'referral-config', life: 'unchanged' },
    inline: true,
  })
  // A save replaces all settings: what a colleague has changed since they were read must not be put back.
  const readAgain = useAction({
    send: () => api.admin.referralConfig(),
    onDone(latest) {
      if (!config || !form) return
      const rebased = rebaseCampaignForm(form, config, latest)
      setSaved(latest)
      setForm(rebased)
      const { input, fault } = readCampaignForm(rebased, latest)
      setFault(fault ?? null)
      if (input) save.run({ input, over: latest })
    },
    inline: true,
  })

  const isSaving = readAgain.busy || save.busy
  return {
    loaded,
    config,
    form,
    edit: (change: Partial<CampaignForm>) => setForm(now => now && { ...now, ...change }),
    error: fault ? t(fault) : (readAgain.error ?? save.error)?.message,
    isSaving,
    submit() {
      if (!config || !form || isSaving) return
      const { fault } = readCampaignForm(form, config)
      setFault(fault ?? null)
      save.clearError()
      if (!fault) readAgain.run()
    },
  }
}
