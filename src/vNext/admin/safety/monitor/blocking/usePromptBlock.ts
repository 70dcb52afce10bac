import { useState } from 'react'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { onlyReading } from '../../../../shell/kit/data/doubt'
import { useAction } from '../../../../shell/kit/data/useAction'
import { useAsyncResource } from '../../../../shell/kit/data/useAsyncResource'
import { useToast } from '../../../../shell/kit/ui'
import { type BlockChange, withCategory } from './blockQuestions'

/** The switches of the prompt filter. They move when the backend says so, never before. */
export function usePromptBlock() {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const settings = useAsyncResource(() => admin.moderationSettings(), [admin])
  const [asked, setAsked] = useState<BlockChange | null>(null)
  const close = () => setAsked(null)

  const master = useAction({
    send: (promptBlockEnabled: boolean) => admin.updateModerationSettings({ promptBlockEnabled }),
    onDone: (_, isOn) => {
      close()
      toast(t(isOn ? '提示词拦截已开启' : '提示词拦截已关闭，命中仍会记录'))
      settings.reload()
    },
    onFail: () => {
      close()
      return false
    },
  })
  const category = useAction({
    send: async ({ category, turnOn }: CategoryChange) => {
      // The backend takes the whole list: one name is changed in it as it is now.
      const { hardBlockCategories } = await onlyReading(admin.moderationSettings())
      return admin.updateModerationSettings({
        hardBlockCategories: withCategory(hardBlockCategories, category, turnOn),
      })
    },
    onDone: (_, { category, turnOn }) => {
      const done = turnOn ? '「{category}」已设为硬拦，无视总开关直接拦截' : '「{category}」已改回跟随总开关'
      toast(t(done, { category: t(category) }))
      settings.reload()
    },
  })

  const isReady = settings.status === 'ready'
  const confirm = () => {
    if (!asked) return
    if (asked.category === null) {
      master.run(asked.turnOn)
      return
    }
    close()
    if (!isReady) return
    category.run({ ...asked, category: asked.category })
  }

  return {
    settings,
    asked,
    /** Old settings would ask for what is the case already. */
    ask: (change: BlockChange) => {
      if (isReady && !(change.category === null ? master : category).busy) setAsked(change)
    },
    confirm,
    cancel: close,
    isMasterBusy: master.busy,
    isCategoryBusy: category.busy,
  }
}

interface CategoryChange {
  readonly category: string
  readonly turnOn: boolean
}
