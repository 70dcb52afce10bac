import { useCallback, useRef, useState } from 'react'
import type { Blocklist, BlocklistCategory, BlocklistEntry } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import type { TranslateVars } from '../../../../core/i18n/translate'
import { useAction } from '../../../../shell/kit/data/useAction'
import { useEditor } from '../../../../shell/kit/data/useEditor'
import { useToast } from '../../../../shell/kit/ui'
import { useUnsent } from '../../../shared/useUnsent'
import {
  blocklistEntryText,
  parseBlocklistEntry,
  sameBlocklistEntry,
  TERMS_FIELDS,
  termsForm,
} from './blocklistEntry'
import { listId, listOf, TERMS_EDITOR } from './useTermLists'

/** Why a term was not taken. */
interface Problem {
  readonly text: string
  readonly values?: TranslateVars
}

export type TermEditor = ReturnType<typeof useTermEditor>

/**
 * The entries of one list while they are edited.
 * @param list as it is saved
 * @param onMutated gets all lists after each change
 */
export function useTermEditor(list: BlocklistCategory, onMutated: (answer: Blocklist) => void) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const typed = useUnsent('blocklist-term', { text: '' }, listId(list))
  const input = useRef<HTMLInputElement>(null)
  const [problem, setProblem] = useState<Problem | null>(null)
  const [isAskingReset, setIsAskingReset] = useState(false)
  const { category, action } = list

  const editor = useEditor({
    name: TERMS_EDITOR,
    stored: list,
    idOf: listId,
    formOf: termsForm,
    fields: TERMS_FIELDS,
    read: async () => listOf((await admin.moderationBlocklist()).categories, list),
    // The backend takes the whole list.
    send: ({ form }) =>
      admin.updateModerationBlocklistCategory({ category, action, entries: [...form.entries] }),
    onSaved: (answer, { entries }) => {
      onMutated(answer)
      toast(
        t('已保存「{category}」词条（共 {n} 条），立即生效', { category: t(category), n: entries.length }),
      )
    },
  })
  const { change } = editor
  const { entries } = editor.form

  const { text } = typed.form
  const { entry, error: fault } = parseBlocklistEntry(text)
  const place = entry === null ? -1 : entries.findIndex(listed => sameBlocklistEntry(listed, entry))
  /** Typed, but not in the list: it would be gone with the editor. */
  const isLeftOut = text.trim() !== '' && place < 0
  const isDirty = editor.isChanged || isLeftOut

  const reset = useAction({
    send: async () => {
      const answer = await admin.resetModerationBlocklistCategory({ category, action })
      // Also for whoever has left the page meanwhile.
      toast(t('「{category}」已恢复为内置默认词条', { category: t(category) }))
      return answer
    },
    onDone: answer => {
      setIsAskingReset(false)
      change(termsForm(listOf(answer.categories, list) ?? list))
      onMutated(answer)
    },
    onFail: () => {
      setIsAskingReset(false)
      return false
    },
    inline: true,
    isRepeatable: true,
  })

  const { clearError } = editor
  const { clearError: clearResetError } = reset
  const forgetErrors = useCallback(() => {
    setProblem(null)
    clearError()
    clearResetError()
  }, [clearError, clearResetError])

  const add = () => {
    forgetErrors()
    if (entry === null) {
      setProblem({ text: fault })
      return
    }
    if (place >= 0) {
      const values = { term: blocklistEntryText(entry), n: place + 1 }
      setProblem({ text: '词条「{term}」已在列表中（第 {n} 条）', values })
      return
    }
    change({ entries: [...entries, entry] })
    typed.change({ text: '' })
  }

  const remove = useCallback(
    (entry: BlocklistEntry) => {
      forgetErrors()
      change(({ entries }) => ({ entries: entries.filter(other => other !== entry) }))
    },
    [forgetErrors, change],
  )

  return {
    entries,
    /** The field for a new one. */
    input,
    text,
    type: (text: string) => {
      forgetErrors()
      typed.change({ text })
    },
    add,
    remove,
    error: problem ? t(problem.text, problem.values) : (editor.error ?? reset.error)?.message,
    /** The list itself. */
    isChanged: editor.isChanged,
    isDirty,
    /** After a lost answer the list may say all this already: saved once more, it is certain. */
    canSave: isDirty || editor.error !== null,
    isBusy: editor.busy || reset.busy,
    save: () => {
      forgetErrors()
      if (isLeftOut) {
        const values = { term: text.trim() }
        setProblem({ text: '词条「{term}」还没有添加：先点「添加」，或清空那一格再保存', values })
        input.current?.focus()
        return
      }
      editor.save()
    },
    /** The drawer takes a moment to close, with its editor in it. */
    giveUp: () => {
      change(termsForm(list))
      typed.change({ text: '' })
      editor.giveUp()
    },
    reset: () => {
      forgetErrors()
      reset.run()
    },
    isAskingReset,
    askReset: () => setIsAskingReset(true),
    cancelReset: () => setIsAskingReset(false),
  }
}
