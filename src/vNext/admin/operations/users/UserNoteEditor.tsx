import { startTransition, useLayoutEffect, useRef, useState } from 'react'
import type { AdminUser } from '../../../core/api/types'
import { useApi, useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { readDraft } from '../../../shell/kit/data/drafts'
import type { SharedFields } from '../../../shell/kit/data/mergeChanges'
import { useEditor } from '../../../shell/kit/data/useEditor'
import { useLeaveGuard } from '../../../shell/kit/routing/leaveGuard'
import { ConflictDialog, classes, isComposing, TextInput, useToast } from '../../../shell/kit/ui'
import { readUser } from './readUser'
import type { UserChanged } from './userChanges'
import { userName } from './userTexts'

interface UserNoteEditorProps {
  readonly user: AdminUser
  readonly onSaved: UserChanged
}

const MAX_NOTE = 500

/** In drafts. */
const NOTE_EDITOR = 'user-note'

interface NoteForm {
  readonly note: string
}

const NOTE_FIELDS: SharedFields<NoteForm> = { note: { label: '备注', meaning: note => note.trim() } }

/** What staff remember of a user: a quiet line that becomes a field when it is pressed. */
export function UserNoteEditor({ user, onSaved }: UserNoteEditorProps) {
  const [phase, setPhase] = useState<'untouched' | 'writing' | 'written'>('untouched')
  return phase === 'writing' ? (
    <NoteField user={user} onSaved={onSaved} onClose={() => setPhase('written')} />
  ) : (
    <NoteLine user={user} isFocused={phase === 'written'} onOpen={() => setPhase('writing')} />
  )
}

interface NoteLineProps {
  readonly user: AdminUser
  /** The focus was in the field whose place this takes. */
  readonly isFocused: boolean
  readonly onOpen: () => void
}

function NoteLine({ user, isFocused, onOpen }: NoteLineProps) {
  const { t } = useI18n()
  const unsaved = useUnsavedNote(user)
  const note =
    unsaved === null ? user.adminNote : t('未保存：{note}', { note: unsaved.trim() || t('（空）') })
  return (
    <button
      ref={isFocused ? takeFreeFocus : undefined}
      type="button"
      className={classes('qc-user-note', !note && 'is-add', unsaved !== null && 'is-warn')}
      title={note ? t('{note}\n（点击编辑，仅管理员与协管可见）', { note }) : undefined}
      onClick={onOpen}
    >
      {note || t('添加备注')}
    </button>
  )
}

/** What was being written when the page was left. */
function useUnsavedNote({ id, adminNote }: AdminUser): string | null {
  const userId = useSession().user?.id
  const [draft] = useState(() => userId && readDraft({ userId, name: NOTE_EDITOR, id }))
  const note = draft ? draft.mine.note : null
  return typeof note === 'string' && note.trim() !== (adminNote ?? '') ? note : null
}

function NoteField({ user, onSaved, onClose }: UserNoteEditorProps & { readonly onClose: () => void }) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const editor = useEditor({
    name: NOTE_EDITOR,
    stored: user,
    idOf: ({ id }) => id,
    formOf: (user): NoteForm => ({ note: user?.adminNote ?? '' }),
    fields: NOTE_FIELDS,
    read: user => readUser(admin, user),
    async send({ form, now, isSaved }) {
      const saved = isSaved && now ? now : await admin.setUserNote(user.id, form.note.trim())
      const { adminNote } = saved
      // Whoever scrolls on meanwhile takes the field away, but not the row.
      onSaved(user.id, { adminNote })
      toast(t(adminNote ? '已保存备注' : '已清除备注'))
    },
    onSaved: onClose,
    inline: () => false,
  })
  const { isChanged, busy, conflict } = editor
  const finish = () => {
    if (isChanged) editor.save()
    // On a phone the field is higher than the line: the tap that ends it must first reach what it was meant for.
    else startTransition(onClose)
  }
  // "Back" takes the field away without leaving it first.
  useLeaveGuard(isChanged, leave => {
    finish()
    leave()
  })

  const field = useRef<HTMLInputElement>(null)
  useLayoutEffect(() => {
    const input = field.current
    // While it saves it is disabled, and lets go of the focus. A question takes it.
    if (busy || conflict || !input || !isFocusFree()) return
    takeFreeFocus(input)
    input.selectionStart = input.value.length
    input.scrollLeft = input.scrollWidth
  }, [busy, conflict])

  return (
    <>
      <TextInput
        ref={field}
        small
        className="qc-user-note-input"
        value={editor.form.note}
        onChange={note => editor.change({ note })}
        maxLength={MAX_NOTE}
        disabled={busy}
        placeholder={t('仅管理员与协管可见，回车保存')}
        aria-label={t('内部备注 · {name}', { name: userName(user) })}
        // The question takes the focus as well.
        onBlur={() => !conflict && finish()}
        onKeyDown={event => {
          if (isComposing(event)) return
          if (event.key === 'Enter') finish()
          if (event.key === 'Escape') {
            editor.giveUp()
            onClose()
          }
        }}
      />
      <ConflictDialog conflict={conflict} />
    </>
  )
}

/** The user has not gone elsewhere since what had the focus went away. */
const isFocusFree = () => document.activeElement === document.body

function takeFreeFocus(element: HTMLElement | null): void {
  if (isFocusFree()) element?.focus({ preventScroll: true })
}
