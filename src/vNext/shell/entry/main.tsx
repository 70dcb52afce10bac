import { getNativePlatform } from '../../core/device/platform'
import { translate } from '../../core/i18n/translate'
import { startClientAhead } from '../root/client'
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
      offerReload(container)
    },
  )
}

/** Without any part that would have to be fetched. */
function offerReload(container: HTMLElement): void {
  const button = document.createElement('button')
  button.textContent = translate('重试')
  button.style.cssText = 'padding:10px 20px;font:inherit'
  button.onclick = () => location.reload()
  const notice = document.createElement('main')
  notice.style.cssText =
    'margin:0 auto;padding:15vh 24px;text-align:center;font:16px/1.7 system-ui,sans-serif'
  const text = document.createElement('p')
  text.textContent = translate('网络没连上，检查一下网络（或正在使用的代理/加速器）后重试。')
  notice.append(text, button)
  container.replaceChildren(notice)
}
