import type { AppPlugin } from '@capacitor/app'
import type { PluginListenerHandle } from '@capacitor/core'
import { isNativeRuntime } from '../../../core/device/platform'

/** Every return of the app to the foreground; never called in a browser. Answers the way to unsubscribe. */
export function onAppResume(listener: () => void): () => void {
  return subscribe(app => app.addListener('resume', listener))
}

/** Every press of the phone's back button, which then does nothing by itself. */
export function onBackButton(listener: () => void): () => void {
  return subscribe(app => app.addListener('backButton', listener))
}

export function minimizeApp(): void {
  withApp(app => app.minimizeApp()).catch(ignore)
}

function subscribe(connect: (app: AppPlugin) => Promise<PluginListenerHandle>): () => void {
  if (!isNativeRuntime()) return () => {}
  const handle = withApp(connect)
  handle.catch(ignore)
  return () => {
    // The handle may still be on its way.
    handle.then(connected => connected.remove()).catch(ignore)
  }
}

// The plugin answers to every name, `then` included, so it is used here and never handed on by a promise.
async function withApp<T>(use: (app: AppPlugin) => Promise<T>): Promise<T> {
  const { App } = await import('@capacitor/app')
  return use(App)
}

function ignore() {
  // Without the plugin the app lacks a convenience, and nothing else.
}
