/*
 * Shows a sheet with one editable sentence, drafted by the server from a chat message, and stores
 * it as a memory. Opening it starts an effect that asks for the draft and locks the field until an
 * answer or a failure comes. Text, error and loading flag change together as one state, while the
 * state of saving comes from the action. Teen mode is checked both on opening and on saving.
 */
import { useEffect, useState } from 'react'
import { useApi, useSession } from '../../core/contexts'
import { toApiError } from '../../core/errors'
import { isTeenMode } from '../../core/flags/teenMode'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/kit/data/useAction'
import { BusyButton, Button, Field, Sheet, TextArea, useToast } from '../../shell/kit/ui'
import './rememberSheet.css'

/**
 * Holds until a draft brings a limit of its own.
 */
const MEMORY_CONTENT_MAX_DEFAULT = 120
const TEEN_MODE_REFUSAL = '青少年模式下不能开启记忆'

export interface RememberThisSheetProps {
  readonly open: boolean
  /**
   * Without both ids no draft is asked for, and a missing one is left out of what is stored.
   */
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

interface Draft {
  readonly text: string
  /** A text key, or what the server said. */
  readonly error: string | null
  /**
   * True between the request for a draft and its answer; the field and the save button are
   * disabled meanwhile.
   */
  readonly isOnItsWay: boolean
}

/**
 * Every state made here counts as settled, so typing or a failure also ends the loading.
 */
const draftOf = (text: string, error: string | null = null): Draft => ({ text, error, isOnItsWay: false })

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
  const [draft, setDraft] = useState(() => draftOf(''))
  const [max, setMax] = useState(MEMORY_CONTENT_MAX_DEFAULT)
  const save = useAction({
    send: (content: string, key) => {
      // Spreading null adds nothing, so a missing id gives no field at all instead of a null one.
      const source = {
        ...(conversationId && { sourceConversationId: conversationId }),
        ...(messageId && { sourceMessageId: messageId }),
      }
      return api.memories.create({ content, ...source }, key)
    },
    onDone: () => {
      toast(t('已记住，在「我的 · 记忆」里能改'))
      onSaved?.()
      onClose()
    },
    key: { name: 'memory-create', life: 'unchanged' },
    scope: `${open} ${conversationId} ${messageId}`,
    inline: true,
  })

  // A change of any dependency while the sheet is open, the fallback text included, starts over
  // and replaces what was typed.
  useEffect(() => {
    if (!open) return
    // This comes before the request, so in teen mode the message is not sent for drafting.
    if (isTeenMode(userId)) return setDraft(draftOf('', TEEN_MODE_REFUSAL))
    if (!conversationId || !messageId) return setDraft(draftOf(fallbackText))
    // Belongs to this run of the effect alone: when m1 gives way to m2, the late draft of m1 finds
    // its own flag false and is dropped.
    let isCurrent = true
    setDraft({ ...draftOf(''), isOnItsWay: true })
    api.memories.draft(conversationId, messageId).then(
      ({ draft, contentMax }) => {
        if (!isCurrent) return
        setDraft(draftOf(draft))
        // A missing or zero limit keeps the one in force, 120 at first.
        if (contentMax) setMax(contentMax)
      },
      failure => isCurrent && setDraft(draftOf(fallbackText, toApiError(failure).message)),
    )
    return () => {
      isCurrent = false
    }
  }, [api, open, conversationId, messageId, fallbackText, userId])

  const { text, error, isOnItsWay } = draft
  return {
    text,
    max,
    error: save.error?.message ?? (error && t(error)),
    isDrafting: isOnItsWay,
    isSaving: save.busy,
    // Both errors must go, because an error from saving hides the draft's own.
    edit: (value: string) => {
      setDraft(draftOf(value))
      save.clearError()
    },
    save: () => {
      // Asked again because the mode may have changed since the sheet opened; the text stays in
      // place beside the refusal.
      if (isTeenMode(userId)) setDraft(draftOf(text, TEEN_MODE_REFUSAL))
      else save.run(text.trim())
    },
  }
}
