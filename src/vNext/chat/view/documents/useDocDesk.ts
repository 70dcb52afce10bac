import { useStore } from 'zustand'
import { useApi, useSession } from '../../../core/contexts'
import { waitMs } from '../../../shell/kit/device/timing'
import { isPageHidden } from '../../../shell/kit/inbox'
import { useToast } from '../../../shell/kit/ui'
import { type ChatPage, useChatPage } from '../../state/chatPage'
import { createDocDesk, type DocDesk, type DocDeskState } from './docDesk'

const desks = new WeakMap<ChatPage, DocDesk>()

/** Answers leave the chat as files here. Each page has one desk, made for whatever needs it first. */
export function useDocDesk(): DocDesk {
  const page = useChatPage()
  const api = useApi()
  const toast = useToast()
  const userId = useSession().user?.id ?? null
  const desk = desks.get(page) ?? createDocDesk({ api, userId, toast, wait: waitMs, isHidden: isPageHidden })
  desks.set(page, desk)
  return desk
}

export function useDocDeskState<T>(select: (state: DocDeskState) => T): T {
  return useStore(useDocDesk().store, select)
}
