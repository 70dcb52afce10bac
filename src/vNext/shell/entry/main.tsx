import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { getNativePlatform } from '../../core/device/platform'
import { languageReady } from '../../core/i18n/translate'
import { installGlobalErrorHooks, installStaleChunkRecovery } from './hooks'
import { RootErrorBoundary } from './RootErrorBoundary'
import { startSafeAreaSync } from './safeArea'

if (getNativePlatform() === 'ios-app') {
  document.documentElement.classList.add('qc-ios-standalone')
  startSafeAreaSync()
}
installGlobalErrorHooks()
installStaleChunkRecovery()

const container = document.getElementById('root')
if (!container) throw new Error('The page has no element with the id "root"')
const root = createRoot(container)

// The texts of the start language travel beside the application, so that nothing shows in the wrong one.
// Nothing is rendered until both are there: React would hold back what takes the place of a loading state.
Promise.all([import('../root/VNextRoot'), languageReady]).then(
  ([{ VNextRoot }]) => show(<VNextRoot />),
  (error: unknown) => show(<FailedStart error={error} />),
)

function show(application: ReactNode): void {
  root.render(<RootErrorBoundary>{application}</RootErrorBoundary>)
}

/** Hands the failure to the boundary, which knows what to do about it. */
function FailedStart({ error }: { error: unknown }): never {
  throw error
}
