import { createRoot, type Root } from 'react-dom/client'
import { getNativePlatform } from '../../core/device/platform'
import { languageReady } from '../../core/i18n/translate'
import { LazyPart, lazyPart } from '../kit/ui/LazyPart'
import { installGlobalErrorHooks, installStaleChunkRecovery } from './hooks'
import { RootErrorBoundary } from './RootErrorBoundary'
import { StartOffline } from './StartOffline'
import { startSafeAreaSync } from './safeArea'
import { installStandIns } from './standIns'

installStandIns()
if (getNativePlatform() === 'ios-app') {
  document.documentElement.classList.add('qc-ios-standalone')
  startSafeAreaSync()
}
installGlobalErrorHooks()
installStaleChunkRecovery()

// The texts of the start language travel beside the application, so that nothing shows in the wrong one.
const Application = lazyPart(async () => {
  const [application] = await Promise.all([import('../root/VNextRoot'), languageReady])
  return application
}, 'VNextRoot')

const container = document.getElementById('root')
// Where the browser is too old, the page says so in its place.
if (container) start(createRoot(container))

function start(root: Root) {
  Application.preload()
    .catch(() => {
      // The part below asks once more, and deals with the failure.
    })
    .then(() => {
      root.render(
        <RootErrorBoundary>
          <LazyPart source={Application} offline={retry => <StartOffline onRetry={retry} />} />
        </RootErrorBoundary>,
      )
    })
}
