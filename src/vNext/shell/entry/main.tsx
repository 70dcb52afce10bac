import { lazy, Suspense } from 'react'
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

// The texts of the start language travel beside the application, so that nothing shows in the wrong one.
const VNextRoot = lazy(async () => {
  const [{ VNextRoot: root }] = await Promise.all([import('../root/VNextRoot'), languageReady])
  return { default: root }
})

const container = document.getElementById('root')
if (!container) throw new Error('The page has no element with the id "root"')
createRoot(container).render(
  <RootErrorBoundary>
    <Suspense>
      <VNextRoot />
    </Suspense>
  </RootErrorBoundary>,
)
