import { useMemo } from 'react'
import { useChat } from '../../state/chatState'
import { type WaysOn, waysOn } from './story'
import { useStory } from './useStory'

/** The story options and quick replies of the last answer. */
export function useWaysOn(): WaysOn {
  const { isRoleplay, stage } = useStory()
  // A growing answer offers nothing yet, and must not be read piece by piece.
  const items = useChat(state => (state.items.at(-1)?.status === 'completed' ? state.items : null))
  return useMemo(() => waysOn(items ?? [], isRoleplay, stage), [items, isRoleplay, stage])
}
