import { clearChatHandoff, clearFeedbackPrefill, clearPromptHandoff } from '../../../core/flags/handoffs'
import { forgetUserMemory } from '../../../core/userMemory'
import { resetGenerationTaskState } from './generationNotices'
import { clearInboxCounters } from './inboxCounters'

/** Clears what this page still holds of a user who signed out or gave way to another. */
export function resetUserTransientState(
  previousUserId: string | null | undefined,
  nextUserId: string | null | undefined,
): void {
  if (!previousUserId || previousUserId === nextUserId) return
  clearInboxCounters(previousUserId)
  resetGenerationTaskState()
  clearChatHandoff()
  clearPromptHandoff()
  clearFeedbackPrefill()
  forgetUserMemory()
}
