import { getNativePlatform } from '../../core/device/platform'
import { startClientAhead } from '../root/client'
import { fetchFirstPage } from './fetchFirstPage'
import { installGlobalErrorHooks, installStaleChunkRecovery } from './hooks'
import { startSafeAreaSync } from './safeArea'
import { installStandIns } from './standIns'

installStandIns()
if (getNativePlatform() === 'ios-app') {
  document.documentElement.classList.add('qc-ios-standalone')
  startSafeAreaSync()
}
installGlobalErrorHooks()
installStaleChunkRecovery()
fetchFirstPage()

const container = document.getElementById('root')
// Where the browser is too old, the page says so in its place.
if (container) void startClientAhead().then(() => showPage(container))

/** What draws comes in files of its own: the client need not wait for them. */
function showPage(container: HTMLElement): void {
  import('./page').then(
    page => page.showPage(container),
    () => {
      // Parts of an old build renew the page by themselves; without a network it can go on later.
      window.addEventListener('online', () => showPage(container), { once: true })
      // The notice stands in index.html, where it needs no further file.
      window.dispatchEvent(new Event('qc-unreachable'))
    },
  )
}
