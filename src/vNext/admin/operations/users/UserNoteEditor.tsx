import { NotebookPen } from 'lucide-react'
import { useCallback, useLayoutEffect, useRef, useState } from 'react'
import type { AdminUser } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/data/useAction'
import { classes, isComposing, TextInput, useToast } from '../../../shell/ui'
import type { UserChanged } from './userChanges'
import { userName } from './userTexts'

interface UserNoteEditorProps {
  readonly user: AdminUser
  readonly onSaved: UserChanged
}

const MAX_NOTE = 500

/** What staff remember of a user: a quiet line that becomes a field when it is pressed. */
export function UserNoteEditor({ user, onSaved }: UserNoteEditorProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const present = user.adminNote ?? ''
  /** Null while nobody writes. */
  const [draft, setDraft] = useState<string | null>(null)

  const save = useAction({
    send: (note: string) => api.admin.setUserNote(user.id, note),
    onDone({ adminNote }) {
      toast(t(adminNote ? '已保存备注' : '已清除备注'))
      onSaved(user.id, { adminNote })
      setDraft(null)
    },
  })
  const finish = () => {
    const note = (draft ?? '').trim()
    if (note === present) setDraft(null)
    else save.run(note)
  }
  const place = useFocusInPlace(draft !== null, save.busy)

  if (draft !== null) {
    return (
      <TextInput
        ref={place}
        small
        className="qc-user-note-input"
        value={draft}
        onChange={setDraft}
        maxLength={MAX_NOTE}
        disabled={save.busy}
        placeholder={t('仅管理员与协管可见，回车保存')}
        aria-label={t('内部备注 · {name}', { name: userName(user) })}
        onBlur={finish}
        onKeyDown={event => {
          if (isComposing(event)) return
          if (event.key === 'Enter') finish()
          if (event.key === 'Escape') setDraft(null)
        }}
      />
    )
  }
  return (
    <button
      ref={place}
      type="button"
      className={classes('qc-user-note', !present && 'is-add')}
      title={present ? t('{note}\n（点击编辑，仅管理员与协管可见）', { note: present }) : undefined}
      onClick={() => setDraft(present)}
    >
      <NotebookPen size={12} className="qc-icon" />
      <span className="qc-ellipsis">{present || t('添加备注')}</span>
    </button>
  )
}

/**
 * Button and field take each other's place, and a field that is being saved lets go of the focus: whichever
 * stands there takes it up again, unless the user has gone elsewhere.
 */
function useFocusInPlace(isWriting: boolean, isSaving: boolean) {
  const place = useRef<HTMLElement | null>(null)
  const wasWriting = useRef(false)
  useLayoutEffect(() => {
    const isMine = isWriting || wasWriting.current
    wasWriting.current = isWriting
    if (!isMine || isSaving || document.activeElement !== document.body) return
    const element = place.current
    element?.focus({ preventScroll: true })
    if (!(element instanceof HTMLInputElement)) return
    element.selectionStart = element.value.length
    element.scrollLeft = element.scrollWidth
  }, [isWriting, isSaving])
  return useCallback((element: HTMLElement | null) => {
    place.current = element
  }, [])
}
