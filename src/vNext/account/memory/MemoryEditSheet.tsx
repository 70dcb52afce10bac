import { useState } from 'react'
import type { Memory } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/kit/data/useAction'
import { BusyButton, Button, Field, Form, Sheet, TextArea, useToast } from '../../shell/kit/ui'

interface MemoryEditSheetProps {
  /** Open while there is one. */
  readonly memory: Memory | null
  readonly contentMax: number
  readonly onClose: () => void
  readonly onSaved: (memory: Memory) => void
}

export function MemoryEditSheet({ memory, contentMax, onClose, onSaved }: MemoryEditSheetProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [opened, setOpened] = useState<Memory | null>(null)
  const [text, setText] = useState('')
  // Each opening starts with what is remembered; the sheet leaves with what it last showed.
  if (opened !== memory) {
    setOpened(memory)
    if (memory) setText(memory.content)
  }

  const save = useAction({
    send: ({ id, content }: { id: string; content: string }) => api.memories.update(id, content),
    onDone: saved => {
      toast(t('已保存'))
      onSaved(saved)
    },
    inline: true,
    isRepeatable: true,
    scope: memory,
  })
  const submit = () => {
    const content = text.trim()
    if (memory && content) save.run({ id: memory.id, content })
  }

  return (
    <Sheet
      open={memory !== null}
      onClose={onClose}
      title={t('编辑记忆')}
      closeDisabled={save.busy}
      dirty={memory !== null && text !== memory.content}
    >
      <Form onSubmit={submit}>
        <Field
          label={t('记忆条目')}
          hint={t('{n}/{max} 字', { n: text.length, max: contentMax })}
          error={save.error?.message}
        >
          <TextArea rows={3} maxLength={contentMax} value={text} onChange={setText} />
        </Field>
        <div className="qc-sheet-do">
          <Button variant="ghost" disabled={save.busy} onClick={onClose}>
            {t('取消')}
          </Button>
          <BusyButton type="submit" variant="primary" busy={save.busy} disabled={text.trim() === ''}>
            {t('保存')}
          </BusyButton>
        </div>
      </Form>
    </Sheet>
  )
}
