import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useToast } from '../../../shell/kit/ui'
import { createOverwriteGuard } from '../../shared/createOverwriteGuard'
import type { ImageForm } from '../createImageForm'
import type { InspirationItem } from './gallery'
import { inspirationPicture } from './pictures'

interface InspirationActions {
  /** Answers whether the picture is there to be edited. */
  readonly editFromUrl: (url: string) => Promise<boolean>
  readonly writePrompt: () => void
}

/** Fills the form from an example. A description that the user is writing goes only with the second tap. */
export function useInspiration(form: ImageForm, { editFromUrl, writePrompt }: InspirationActions) {
  const { t } = useI18n()
  const toast = useToast()
  const [mayOverwrite] = useState(createOverwriteGuard)

  return async ({ id, prompt, size, editBase }: InspirationItem) => {
    const text = t(prompt)
    if (!mayOverwrite(id, form.store.getState().prompt, text)) {
      toast(t('这会替换掉你正在写的描述，5 秒内再点一次确认'))
      return
    }
    if (!editBase) {
      form.set({ prompt: text, ...(size && { size }) })
      writePrompt()
      toast(t('灵感已填入：可以直接生成，也可以改几个字'))
      return
    }
    // Without its picture the example would buy something else.
    if (!(await editFromUrl(inspirationPicture(editBase)))) return
    form.set({ prompt: text })
    toast(t('改图示例已就位：点生成试试，也可以换一句改法'))
  }
}
