import { useEffect, useLayoutEffect, useMemo } from 'react'
import { useStore } from 'zustand'
import type { Model, ModelList } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useLatest } from '../../shell/kit/data/useLatest'
import { formatMoney } from '../../shell/kit/format'
import { isModelUp } from '../../shell/kit/models'
import { useToast } from '../../shell/kit/ui'
import { useGenerationWatch } from '../shared/useGenerationWatch'
import { useStudioModels } from '../shared/useStudioModels'
import { useWallet } from '../shared/useWallet'
import { useImageWorks } from '../works/useImageWorks'
import type { ImageForm } from './createImageForm'
import { imageDeskOf } from './imageDesk'
import { createImageOrder, isFormReady } from './imageOrder'
import { useBackgroundImages } from './useBackgroundImages'

/** What pictures can be made with. */
const imageModelsOf = ({ items }: ModelList): Model[] =>
  items.filter(
    model =>
      model.capabilities.includes('image') &&
      (model.imagePricePerImageMicrounits ?? 0) > 0 &&
      isModelUp(model),
  )

export type ImageStudio = ReturnType<typeof useImageStudio>

/** The studio's form, its running generation and its works, tied together. */
export function useImageStudio(form: ImageForm) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const userId = useSession().user?.id ?? ''
  const works = useImageWorks()
  const desk = imageDeskOf(api, userId)
  const run = useStore(desk.store)
  const state = useStore(form.store)
  const wallet = useWallet()
  const awaited = useBackgroundImages(works, desk, wallet.reload)
  const models = useStudioModels(userId)

  const imageModels = useMemo(() => (models.data ? imageModelsOf(models.data) : []), [models.data])
  const preferredId = models.data?.defaultModelIds.image ?? null
  useLayoutEffect(() => form.setModels(imageModels, preferredId), [form, imageModels, preferredId])
  const model = imageModels.find(({ id }) => id === state.modelId)
  const cost = (model?.imagePricePerImageMicrounits ?? 0) * state.count
  const isPoor = wallet.current !== undefined && wallet.current.availableMicrounits < cost
  const isGenerating = run.phase === 'running'
  const refSupported = model?.imageRefSupported === true
  const isReady =
    model !== undefined &&
    isFormReady(state, { refSupported, generating: isGenerating, insufficient: isPoor })

  useGenerationWatch(userId, 'image')
  const latest = useLatest({ works, form, wallet, t })
  useEffect(() => {
    if (!userId) return
    return desk.open({
      save: (images, edit) => latest.current.works.save(images, edit),
      onStart: () => latest.current.works.makeRoom(),
      onDone: ({ items, usage, wallet }, order) => {
        const { works, form } = latest.current
        works.showResults(items)
        latest.current.wallet.replace(wallet)
        // A masked edit is often followed by the next one; a picture edited as a whole is done with.
        const isStillEdited = order.editBase !== null && form.store.getState().edit?.base === order.editBase
        if (isStillEdited && !order.edit) form.exitEdit()
        toast(
          latest.current.t('已生成 {n} 张 · 扣费 {cost}', {
            n: usage.imageCount,
            cost: formatMoney(usage.costMicrounits),
          }),
        )
      },
      onFound: (images, content) => {
        const { works, form } = latest.current
        form.finish(content)
        if (images.length === 0) return
        works.makeRoom()
        works.showResults(images)
      },
    })
  }, [desk, userId, latest, toast])

  return {
    form,
    state,
    works,
    run,
    awaited,
    models,
    imageModels,
    model,
    refSupported,
    cost,
    wallet: wallet.current,
    isGenerating,
    isReady,
    /** Whether the form still says what was last sent. */
    isAsSent: () => desk.isSent(createImageOrder(state, refSupported)),
    leave: desk.leave,
    generate: () => {
      // Read anew: a press may come before the last change was drawn.
      const now = form.store.getState()
      const given = {
        refSupported: form.refSupported(),
        generating: isGenerating,
        insufficient: isPoor,
      }
      if (!model || !isFormReady(now, given)) return
      void desk.start(createImageOrder(now, given.refSupported), works.knownImages())
    },
  }
}
