import { useCallback, useState } from 'react'
import type { Blocklist, BlocklistCategory, BlocklistEntry } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import type { TranslateVars } from '../../../../core/i18n/translate'
import { useAction } from '../../../../shell/kit/data/useAction'
import { useToast } from '../../../../shell/kit/ui'
import {
  areSameEntries,
  blocklistEntryText,
  mergeEntries,
  parseBlocklistEntry,
  sameBlocklistEntry,
} from './blocklistEntry'
import { listOf } from './useTermLists'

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
  const [entries, setEntries] = useState<readonly BlocklistEntry[]>(list.entries)
  const [text, setText] = useState('')
  const [problem, setProblem] = useState<Problem | null>(null)
  const [isAskingReset, setIsAskingReset] = useState(false)
  const { category, action } = list

  const change = useAction({
    /** Null brings the built-in entries back. */
    send: async (edited: readonly BlocklistEntry[] | null) => {
      // The backend takes the whole list, and a colleague may have saved it since this one was read.
      const saved = edited && listOf((await admin.moderationBlocklist()).categories, list)?.entries
      const wanted = edited && mergeEntries(list.entries, edited, saved ?? list.entries)
      const answer = wanted
        ? await admin.updateModerationBlocklistCategory({ category, action, entries: wanted })
        : await admin.resetModerationBlocklistCategory({ category, action })
      // Also for whoever has closed the editor meanwhile.
      onMutated(answer)
      toast(
        wanted
          ? t('已保存「{category}」词条（共 {n} 条），立即生效', { category, n: wanted.length })
          : t('「{category}」已恢复为内置默认词条', { category }),
      )
      return answer
    },
    onDone: answer => {
      setIsAskingReset(false)
      setEntries(now => listOf(answer.categories, list)?.entries ?? now)
    },
    onFail: () => {
      setIsAskingReset(false)
      return false
    },
    inline: true,
  })
  const { run, clearError } = change

  const forgetErrors = useCallback(() => {
    setProblem(null)
    clearError()
  }, [clearError])

  const add = () => {
    const { entry, error } = parseBlocklistEntry(text)
    forgetErrors()
    if (error !== null) {
      setProblem({ text: error })
      return
    }
    const place = entries.findIndex(listed => sameBlocklistEntry(listed, entry))
    if (place >= 0) {
      const values = { term: blocklistEntryText(entry), n: place + 1 }
      setProblem({ text: '词条「{term}」已在列表中（第 {n} 条）', values })
      return
    }
    setEntries([...entries, entry])
    setText('')
  }

  const remove = useCallback(
    (entry: BlocklistEntry) => {
      forgetErrors()
      setEntries(now => now.filter(other => other !== entry))
    },
    [forgetErrors],
  )

  const send = (wanted: readonly BlocklistEntry[] | null) => {
    setProblem(null)
    run(wanted)
  }

  return {
    entries,
    text,
    type: (text: string) => {
      forgetErrors()
      setText(text)
    },
    add,
    remove,
    error: problem ? t(problem.text, problem.values) : change.error?.message,
    isDirty: !areSameEntries(entries, list.entries),
    isBusy: change.busy,
    save: () => send(entries),
    reset: () => send(null),
    isAskingReset,
    askReset: () => setIsAskingReset(true),
    cancelReset: () => setIsAskingReset(false),
  }
}
