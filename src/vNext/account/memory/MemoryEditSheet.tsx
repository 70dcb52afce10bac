import type { Memory } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useEditor } from '../../shell/kit/data/useEditor'
import { BusyButton, Button, ConflictDialog, Field, Form, Sheet, TextArea } from '../../shell/kit/ui'
import { useSheetSubject } from '../../shell/kit/ui/modal/useSheetAbout'

/** What drafts of a changed memory are called. */
export const MEMORY_EDITOR = 'memory'

const FIELDS = { content: { label: '记忆条目' } } as const

interface MemoryEditSheetProps {
  /** Open while there is one. */
  readonly memory: Memory | null
  /** All of them as they are now. */
  readonly items: readonly Memory[]
  readonly contentMax: number
  readonly onClose: () => void
  readonly onSaved: (memory: Memory) => void
}

export function MemoryEditSheet({ memory, ...props }: MemoryEditSheetProps) {
  const { subject, visit, isOpen } = useSheetSubject(memory)
  return subject && <EditSheet key={visit} {...props} memory={subject} open={isOpen} />
}

interface EditSheetProps extends MemoryEditSheetProps {
  readonly memory: Memory
  readonly open: boolean
}

function EditSheet({ memory, items, open, contentMax, onClose, onSaved }: EditSheetProps) {
  const { t } = useI18n()
  const { memories } = useApi()
  const editor = useEditor({
    name: MEMORY_EDITOR,
    stored: items.find(({ id }) => id === memory.id) ?? memory,
    idOf: ({ id }) => id,
    formOf: stored => ({ content: stored?.content ?? '' }),
    fields: FIELDS,
    read: async ({ id }) => (await memories.list()).items.find(item => item.id === id),
    send: ({ form }) => memories.update(memory.id, form.content.trim()),
    onSaved,
  })
  const { content } = editor.form
  const isEmpty = content.trim() === ''
  const close = () => {
    editor.giveUp()
    onClose()
  }
  return (
    <Sheet
      open={open}
      onClose={close}
      title={t('编辑记忆')}
      closeDisabled={editor.busy}
      dirty={editor.isChanged}
    >
      <Form onSubmit={() => !isEmpty && editor.save()}>
        <Field
          label={t('记忆条目')}
          hint={t('{n}/{max} 字', { n: content.length, max: contentMax })}
          error={editor.error?.message}
        >
          <TextArea
            rows={3}
            maxLength={contentMax}
            value={content}
            onChange={content => editor.change({ content })}
          />
        </Field>
        <div className="qc-sheet-do">
          <Button variant="ghost" disabled={editor.busy} onClick={close}>
            {t('取消')}
          </Button>
          <BusyButton type="submit" variant="primary" busy={editor.busy} disabled={isEmpty}>
            {t('保存')}
          </BusyButton>
        </div>
      </Form>
      <ConflictDialog conflict={editor.conflict} />
    </Sheet>
  )
}
