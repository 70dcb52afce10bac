import { useEffect, useState } from 'react'
import { forgetWithUser } from '../../core/userMemory'
import { useChat } from '../state/chatState'
import type { ConversationForm } from './useConversationForm'

interface Refused {
  readonly text: string
  /** What is stored in its place. */
  readonly over: string
}

/** Texts that could not be stored, by conversation and field: the sheet may have been closed since. */
const refused = new Map<string, Refused>()
forgetWithUser(() => refused.clear())

/** A long text of the conversation, stored while it is typed; answers it and the way to change it. */
export function useStoredText(
  form: ConversationForm,
  field: 'systemPrompt' | 'roleplayMemory',
  stored: string,
): [text: string, change: (text: string) => void] {
  const id = useChat(state => state.conversation?.id)
  const [typed, setTyped] = useState<string | null>(null)
  const key = `${id}.${field}`

  const change = (text: string) => {
    setTyped(text)
    form.saver.saveSoon(field, text, async () => {
      refused.delete(key)
      const isTaken = await form.update({ [field]: text || null })
      if (!isTaken && id) refused.set(key, { text, over: stored })
      return isTaken
    })
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, as the sheet opens
  useEffect(() => {
    const left = refused.get(key)
    if (left?.over === stored) change(left.text)
  }, [])

  return [typed ?? stored, change]
}
