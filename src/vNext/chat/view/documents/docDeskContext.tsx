import { createContext, type ReactNode, useContext, useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { useApi, useSession } from '../../../core/contexts'
import { waitMs } from '../../../shell/kit/device/timing'
import { isPageHidden } from '../../../shell/kit/inbox'
import { useToast } from '../../../shell/kit/ui'
import { createDocDesk, type DocDesk, type DocDeskState } from './docDesk'
import type { JobDraft } from './docSource'
import { JobDialog } from './JobDialog'

interface DocDeskValue {
  readonly desk: DocDesk
  readonly propose: (draft: JobDraft) => void
}

const DocDeskContext = createContext<DocDeskValue | null>(null)

/** Answers leave the chat as files here; the job that is followed survives a switch of conversation. */
export function DocDeskProvider({ children }: { readonly children: ReactNode }) {
  const api = useApi()
  const toast = useToast()
  const userId = useSession().user?.id ?? null
  const [draft, propose] = useState<JobDraft | null>(null)
  const [value] = useState(() => ({
    desk: createDocDesk({ api, toast, wait: waitMs, isHidden: isPageHidden }),
    propose,
  }))
  useEffect(() => value.desk.open(userId), [value, userId])
  return (
    <DocDeskContext value={value}>
      {children}
      <JobDialog desk={value.desk} draft={draft} onClose={() => propose(null)} />
    </DocDeskContext>
  )
}

export function useDocDesk(): DocDeskValue {
  const value = useContext(DocDeskContext)
  if (!value) throw new Error('The chat’s regions live inside a DocDeskProvider')
  return value
}

export function useDocDeskState<T>(select: (state: DocDeskState) => T): T {
  return useStore(useDocDesk().desk.store, select)
}
