import { useCallback } from 'react'
import type { Conversation, RoleCard } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { navigateTo } from '../../shell/kit/routing/route'
import { handOverStory, useRoleStart } from './useRoleStart'

/** Begins a new story with a character or script, in the user's preferred model. */
export function useStartRoleplay() {
  const api = useApi()
  const { start, startingId } = useRoleStart()
  return {
    /** The card whose story is being made. */
    startingId,
    start: ({ id }: Pick<RoleCard, 'id'>) =>
      void start(
        id,
        async ({ key }) => {
          const { conversation } = await api.roleplay.startConversation(id, undefined, key)
          return { conversation, enter: () => navigateTo('/tavern') }
        },
        '开始对话失败，请重试',
      ),
  }
}

/** Goes back into a story that has begun. */
export function useResumeRoleplay(): (conversation: Conversation) => void {
  const userId = useSession().user?.id
  return useCallback(
    conversation => {
      if (userId === undefined) return
      handOverStory(userId, conversation)
      navigateTo('/tavern')
    },
    [userId],
  )
}
