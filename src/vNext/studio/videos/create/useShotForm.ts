import { useLayoutEffect, useState } from 'react'
import type { ModelList } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { takePromptHandoff } from '../../../core/flags/handoffs'
import { useLatest } from '../../../shell/kit/data/useLatest'
import { useTakeOnce } from '../../../shell/kit/data/useTakeOnce'
import { useToast } from '../../../shell/kit/ui'
import { isVideoModel } from '../videoModels'
import { createShotForm, type ShotForm } from './createShotForm'

/** The form for as long as the page is open, with what another page has handed over for it. */
export function useShotForm(userId: string, models: ModelList | undefined): ShotForm {
  const api = useLatest(useApi())
  const toast = useToast()
  const [form] = useState(() =>
    createShotForm({
      userId,
      upload: dataUrl => api.current.videos.uploadReferenceImage(dataUrl),
      say: toast,
    }),
  )
  // Layout effects: neither an empty form nor a model that does not exist is ever painted.
  const handedOver = useTakeOnce(() => takePromptHandoff(userId, 'videos'))
  useLayoutEffect(() => {
    if (handedOver) form.startWith(handedOver)
  }, [form, handedOver])
  useLayoutEffect(() => {
    if (models) form.setModels(models.items.filter(isVideoModel), models.defaultModelIds.video)
  }, [form, models])
  return form
}
