import { useEffect, useRef, useState } from 'react'
import type { MemoryInput } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { toApiError } from '../../core/errors'
import { isTeenMode } from '../../core/flags/teenMode'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { type IdempotentSubmission, reuseIdempotentAction } from '../../core/idempotency'
import { BusyButton, Button, Field, Sheet, TextArea, useToast } from '../../shell/kit/ui'
import './rememberSheet.css'

const MEMORY_CONTENT_MAX_DEFAULT = 120
const TEEN_MODE_REFUSAL = '青少年模式下不能开启记忆'

export interface RememberThisSheetProps {
  readonly open: boolean
  readonly conversationId: string | null
  readonly messageId: string | null
  /** Proposed where the server drafts nothing. */
  readonly fallbackText: string
  readonly onClose: () => void
  readonly onSaved?: () => void
}

/** Turns a message into one sentence that every later chat knows. */
export function RememberThisSheet(props: RememberThisSheetProps) {
  const { open, onClose } = props
  const { t } = useI18n()
  const { text, max, error, isDrafting, isSaving, edit, save } = useMemoryDraft(props)
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('记住这个')}
      footnote={t('记下的是关于你的稳定信息，以后每次聊天栖川都会先看一眼')}
      closeDisabled={isSaving}
    >
      <Field
        label={t(isDrafting ? '正在起草…' : '要记住的一句话')}
        hint={t('{n}/{max} 字', { n: text.length, max })}
        error={error}
      >
        <TextArea
          value={text}
          onChange={edit}
          maxLength={max}
          disabled={isDrafting}
          placeholder={t('例如：叫我阿云，做跨境电商')}
        />
      </Field>
      <div className="qc-remember-actions">
        <Button disabled={isSaving} onClick={onClose}>
          {t('取消')}
        </Button>
        <BusyButton variant="primary" busy={isSaving} disabled={isDrafting || !text.trim()} onClick={save}>
          {t('记住')}
        </BusyButton>
      </div>
    </Sheet>
  )
}

function useMemoryDraft({
  open,
  conversationId,
  messageId,
  fallbackText,
  onClose,
  onSaved,
}: RememberThisSheetProps) {
  const api = useApi()
  const userId = useSession().user?.id
  const { t } = useI18n()
  const toast = useToast()
  const [text, setText] = useState('')
  const [max, setMax] = useState(MEMORY_CONTENT_MAX_DEFAULT)
  const [error, setError] = useState<string | null>(null)
  const [isDrafting, setIsDrafting] = useState(false)
  const [isSaving, setIsSaving] = useState(false)
  const submission = useRef<IdempotentSubmission<MemoryInput>>(null)

  useEffect(() => {
    if (!open) return
    let isCurrent = true
    const refusal = isTeenMode(userId) ? TEEN_MODE_REFUSAL : null
    setError(refusal)
    setText('')
    if (refusal) return
    if (!conversationId || !messageId) {
      setText(fallbackText)
      return
    }
    setIsDrafting(true)
    api.memories.draft(conversationId, messageId).then(
      ({ draft, contentMax }) => {
        if (!isCurrent) return
        setText(draft)
        if (contentMax) setMax(contentMax)
        setIsDrafting(false)
      },
      failure => {
        if (!isCurrent) return
        setText(fallbackText)
        setError(toApiError(failure).message)
        setIsDrafting(false)
      },
    )
    return () => {
      isCurrent = false
      submission.current = null
      setIsDrafting(false)
    }
  }, [api, open, conversationId, messageId, fallbackText, userId])

  const edit = (value: string) => {
    setText(value)
    setError(null)
  }

  const save = async () => {
    const content = text.trim()
    if (!content || isSaving) return
    if (isTeenMode(userId)) {
      setError(TEEN_MODE_REFUSAL)
      return
    }
    const input = {
      content,
      ...(conversationId && { sourceConversationId: conversationId }),
      ...(messageId && { sourceMessageId: messageId }),
    }
    const attempt = reuseIdempotentAction(
      submission.current,
      'memory-create',
      JSON.stringify(input),
      () => input,
    )
    submission.current = attempt
    setIsSaving(true)
    try {
      await api.memories.create(attempt.input, attempt.action.key)
      submission.current = null
      toast(t('已记住，在「我的 · 记忆」里能改'))
      onSaved?.()
      onClose()
    } catch (failure) {
      setError(toApiError(failure).message)
    } finally {
      setIsSaving(false)
    }
  }

  return { text, max, error: error && t(error), isDrafting, isSaving, edit, save }
}
