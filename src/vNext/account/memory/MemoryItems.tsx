import { Pencil, Trash2 } from 'lucide-react'
import { useState } from 'react'
import type { Memory, MemoryList } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { doneIfGone } from '../../shell/kit/data/doneIfGone'
import { useUnfinished } from '../../shell/kit/data/drafts'
import { useAction } from '../../shell/kit/data/useAction'
import { formatDateTime } from '../../shell/kit/format'
import { Button, Card, ConfirmDialog, CopyButton, IconButton, useToast } from '../../shell/kit/ui'
import { MEMORY_EDITOR, MemoryEditSheet } from './MemoryEditSheet'
import type { Memories } from './useMemories'

const DEFAULT_CONTENT_MAX = 120

type Question = { readonly about: 'all' } | { readonly about: 'one'; readonly memory: Memory }

interface MemoryItemsProps {
  readonly list: MemoryList
  readonly onChange: Memories['change']
}

export function MemoryItems({ list, onChange }: MemoryItemsProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [edited, setEdited] = useState<Memory | null>(null)
  const [question, setQuestion] = useState<Question | null>(null)
  const { items, max } = list
  const isEmpty = items.length === 0
  useUnfinished(
    MEMORY_EDITOR,
    items,
    ({ id }) => id,
    memory => setEdited(now => now ?? memory),
    true,
  )
  // What had no answer may have been done, and another tab may have done it: then there is nothing left to ask about.
  if (question && !items.some(({ id }) => question.about === 'all' || question.memory.id === id)) {
    setQuestion(null)
  }

  const remove = useAction({
    send: ({ id }: Memory) => api.memories.remove(id).catch(doneIfGone),
    onDone: (_, { id }) => {
      onChange(now => ({ ...now, items: now.items.filter(item => item.id !== id) }))
      setQuestion(null)
      toast(t('已删除'))
    },
    isRepeatable: true,
  })
  const clear = useAction({
    send: () => api.memories.clear(),
    onDone: ({ deleted }) => {
      onChange(now => ({ ...now, items: [] }))
      setQuestion(null)
      toast(t('已清空 {n} 条', { n: deleted }))
    },
  })
  const onSaved = (saved: Memory) => {
    onChange(now => ({ ...now, items: now.items.map(item => (item.id === saved.id ? saved : item)) }))
    setEdited(null)
    toast(t('已保存'))
  }

  return (
    <Card flush aria-label={t('记忆条目')}>
      <header className="qc-memory-head">
        <h2>{t('已记 {n}/{max} 条', { n: items.length, max })}</h2>
        <CopyButton
          small
          variant="text"
          label="复制全部"
          disabled={isEmpty}
          text={() => items.map(({ content }) => `- ${content}`).join('\n')}
        />
        <Button small variant="text-danger" disabled={isEmpty} onClick={() => setQuestion({ about: 'all' })}>
          {t('清空')}
        </Button>
      </header>
      {isEmpty && (
        <p className="qc-memory-none">
          {t('还没有记忆。聊天时长按一条消息选「记住这个」，或者等栖川聊到一定长度自动整理。')}
        </p>
      )}
      {items.map(memory => (
        <MemoryRow
          key={memory.id}
          memory={memory}
          onEdit={() => setEdited(memory)}
          onRemove={() => setQuestion({ about: 'one', memory })}
        />
      ))}
      <ConfirmDialog
        open={question?.about === 'one'}
        title={t('删除这条记忆？')}
        message={t('「{text}」删除后，之后的聊天不再带入它', {
          text: question?.about === 'one' ? question.memory.content : '',
        })}
        confirmText="删除"
        danger
        pending={remove.busy}
        onConfirm={() => question?.about === 'one' && remove.run(question.memory)}
        onCancel={() => setQuestion(null)}
      />
      <ConfirmDialog
        open={question?.about === 'all'}
        title={t('清空全部记忆？')}
        message={t('全部条目删除后不能恢复；开关设置保留')}
        confirmText="清空"
        danger
        pending={clear.busy}
        onConfirm={clear.run}
        onCancel={() => setQuestion(null)}
      />
      <MemoryEditSheet
        memory={edited}
        items={items}
        contentMax={list.contentMax || DEFAULT_CONTENT_MAX}
        onClose={() => setEdited(null)}
        onSaved={onSaved}
      />
    </Card>
  )
}

interface MemoryRowProps {
  readonly memory: Memory
  readonly onEdit: () => void
  readonly onRemove: () => void
}

function MemoryRow({ memory: { content, source, updatedAt }, onEdit, onRemove }: MemoryRowProps) {
  const { t } = useI18n()
  return (
    <div className="qc-memo">
      <div>
        {content}
        <small>
          {t(source === 'auto' ? '自动整理' : '手动记下')} · {formatDateTime(updatedAt)}
        </small>
      </div>
      <IconButton label={t('编辑')} onClick={onEdit}>
        <Pencil size={17} className="qc-icon" />
      </IconButton>
      <IconButton label={t('删除')} onClick={onRemove}>
        <Trash2 size={17} className="qc-icon" />
      </IconButton>
    </div>
  )
}
