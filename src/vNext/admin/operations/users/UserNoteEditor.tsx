import { useLayoutEffect, useRef, useState } from 'react'
import type { AdminUser } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { API_ERROR_CODES, createApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { NO_VALUE } from '../../../shell/kit/format'
import { useLeaveGuard } from '../../../shell/kit/routing/leaveGuard'
import { classes, isComposing, TextInput, useToast } from '../../../shell/kit/ui'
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
  const [phase, setPhase] = useState<'untouched' | 'writing' | 'written'>('untouched')
  if (phase === 'writing') {
    return <NoteField user={user} onSaved={onSaved} onClose={() => setPhase('written')} />
  }
  const note = user.adminNote
  return (
    <button
      // The focus was in the field whose place this takes.
      ref={phase === 'written' ? takeFreeFocus : undefined}
      type="button"
      className={classes('qc-user-note', !note && 'is-add')}
      title={note ? t('{note}\n（点击编辑，仅管理员与协管可见）', { note }) : undefined}
      onClick={() => setPhase('writing')}
    >
      {note || t('添加备注')}
    </button>
  )
}

function NoteField({ user, onSaved, onClose }: UserNoteEditorProps & { readonly onClose: () => void }) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const present = user.adminNote ?? ''
  const [draft, setDraft] = useState(present)
  const note = draft.trim()

  const save = useAction({
    async send(note: string) {
      // The list may be hours old: what a colleague has noted since is shown before it is written over.
      const { items } = await api.admin.users({ query: user.email })
      const now = items.find(({ id }) => id === user.id)
      if (now && now.adminNote !== user.adminNote) {
        onSaved(user.id, { adminNote: now.adminNote })
        const text = '同事刚把备注改为「{note}」，你写的没有保存；再保存一次就会覆盖'
        const message = t(text, { note: now.adminNote ?? NO_VALUE })
        throw createApiError({ code: API_ERROR_CODES.CONFLICT, message })
      }
      const { adminNote } = await api.admin.setUserNote(user.id, note)
      // Whoever scrolls on meanwhile takes the field away, but not the row.
      onSaved(user.id, { adminNote })
      toast(t(adminNote ? '已保存备注' : '已清除备注'))
    },
    onDone: onClose,
  })
  const finish = () => (note === present ? onClose() : save.run(note))
  // "Back" takes the field away without leaving it first.
  useLeaveGuard(note !== present, leave => {
    finish()
    leave()
  })

  const field = useRef<HTMLInputElement>(null)
  useLayoutEffect(() => {
    const input = field.current
    // While it saves it is disabled, and lets go of the focus.
    if (save.busy || !input || !isFocusFree()) return
    takeFreeFocus(input)
    input.selectionStart = input.value.length
    input.scrollLeft = input.scrollWidth
  }, [save.busy])

  return (
    <TextInput
      ref={field}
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
        if (event.key === 'Escape') onClose()
      }}
    />
  )
}

/** The user has not gone elsewhere since what had the focus went away. */
const isFocusFree = () => document.activeElement === document.body

function takeFreeFocus(element: HTMLElement | null): void {
  if (isFocusFree()) element?.focus({ preventScroll: true })
}
