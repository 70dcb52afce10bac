import { createContext, type ReactNode, useContext, useSyncExternalStore } from 'react'
import './toast.css'

const TOAST_DURATION_MS = 2400
const MAX_TOASTS = 3

interface Toast {
  readonly id: number
  readonly text: string
}

export type ShowToast = (text: string, durationMs?: number) => void

// One list for the page, outside React: signing in or out rebuilds every component, and what was just
// said ("the new password is active") must stay readable.
let toasts: readonly Toast[] = []
let nextId = 1
const listeners = new Set<() => void>()

function setToasts(next: readonly Toast[]): void {
  toasts = next
  for (const listener of [...listeners]) listener()
}

const showToast: ShowToast = (text, durationMs = TOAST_DURATION_MS) => {
  const id = nextId++
  setToasts([...toasts.slice(1 - MAX_TOASTS), { id, text }])
  setTimeout(() => setToasts(toasts.filter(toast => toast.id !== id)), durationMs)
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** Between tests: what was said on one page must not show on the next. */
export const forgetToasts = (): void => setToasts([])

const ToastContext = createContext<ShowToast>(() => {})

export function ToastProvider({ children }: { children: ReactNode }) {
  const shown = useSyncExternalStore(subscribe, () => toasts)
  return (
    <ToastContext value={showToast}>
      {children}
      <div className="qc-toast-wrap" aria-live="polite">
        {shown.map(toast => (
          <div key={toast.id} className="qc-toast">
            {toast.text}
          </div>
        ))}
      </div>
    </ToastContext>
  )
}

/** The function that shows a short message, already translated; without a duration it stays 2.4 seconds. */
export function useToast(): ShowToast {
  return useContext(ToastContext)
}
