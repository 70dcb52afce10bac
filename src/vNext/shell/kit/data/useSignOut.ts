import { useRef, useState } from 'react'
import { useApi, useSession } from '../../../core/contexts'
import { markLogoutIntent } from '../../../core/flags/sessionMarks'
import { wipeUserLocalData } from '../../../core/storage/wipe'
import { leavePage } from '../routing/leaveGuard'

interface SignOut {
  /** Signs out once, however often it is called; a page that holds unsaved work asks first. */
  readonly signOut: () => void
  readonly isSigningOut: boolean
}

export function useSignOut(): SignOut {
  const api = useApi()
  const userId = useSession().user?.id
  const [isSigningOut, setIsSigningOut] = useState(false)
  const isRunning = useRef(false)

  // The session ends in the middle of this and takes the component with it; the rest must run all the same.
  const run = async () => {
    if (isRunning.current) return
    isRunning.current = true
    setIsSigningOut(true)
    markLogoutIntent()
    await api.auth.logout().catch(() => {
      // Signed out on this device in any case.
    })
    wipeUserLocalData(userId)
    isRunning.current = false
    setIsSigningOut(false)
  }
  return { signOut: () => leavePage(() => void run()), isSigningOut }
}
