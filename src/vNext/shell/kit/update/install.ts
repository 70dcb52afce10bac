import { loadNativeSse, type NativeSse } from '../../../core/device/nativeSse'
import { isNativeApp } from '../../../core/device/platform'
import { translate } from '../../../core/i18n/translate'
import { noSpaceText } from '../device/saveOutcome'
import { isAllowedAppleUrl, isOfficialApkUrl, testFlightAppLink } from './addresses'
import { isIosShell, isNewerThanInstalled, type UpdateEntry } from './check'
import { openOutsidePage } from './openPage'
import { type UpdateProgressState, useUpdateStore } from './updateStore'

export const SLOW_DOWNLOAD_MIN_MS = 8_000
/** 48 KiB a second. */
export const SLOW_DOWNLOAD_MAX_BPS = 49_152
/** The shell waits for ever on a line that has gone silent, unless it is told how long. */
const SILENCE_LIMIT_MS = 30_000

const MAX_ERROR_LENGTH = 120

/** Resolves once the system has the package or the link; a failure is also shown through the store. */
export async function installUpdate(entry: UpdateEntry): Promise<void> {
  useUpdateStore.setState({ installing: true, error: '', progress: null })
  try {
    await (isIosShell() ? installOnIos(entry) : installPackage(entry))
    useUpdateStore.setState({ installing: false, progress: null })
  } catch (error) {
    const message = noSpaceText(error) ?? (error instanceof Error ? error.message : String(error))
    useUpdateStore.setState({
      installing: false,
      progress: null,
      error: message.slice(0, MAX_ERROR_LENGTH),
    })
    throw error
  }
}

export function isSlowDownload(bytes: number, elapsedMs: number): boolean {
  return elapsedMs >= SLOW_DOWNLOAD_MIN_MS && bytesPerSecond(bytes, elapsedMs) < SLOW_DOWNLOAD_MAX_BPS
}

/** Opens TestFlight, or the update's page where TestFlight cannot be opened directly. */
export async function openIosUpdate(entry: UpdateEntry): Promise<void> {
  const { openExternal } = await loadNativeSse()
  for (const url of [testFlightAppLink(entry.appId), entry.apk]) {
    if (!url || !openExternal) continue
    const answer = await openExternal({ url }).catch(() => undefined)
    if (answer?.completed) return
  }
  await openOutsidePage(entry.apk)
}

async function installOnIos(entry: UpdateEntry): Promise<void> {
  if (!(await isNewerThanInstalled(entry)) || !isAllowedAppleUrl(entry.apk)) {
    throw new Error(translate('iOS 更新链接不合法，请稍后重新检查更新'))
  }
  await openIosUpdate(entry)
}

async function installPackage(entry: UpdateEntry): Promise<void> {
  if (!(await isNewerThanInstalled(entry)) || !isOfficialApkUrl(entry.apk)) {
    throw new Error(translate('更新版本或下载地址不合法，请重新检查更新'))
  }
  if (isNativeApp()) await installInShell(entry, await loadNativeSse())
  else downloadInBrowser(entry)
}

async function installInShell(entry: UpdateEntry, { installApk }: NativeSse): Promise<void> {
  const { sha256 } = entry
  if (!sha256 || !/^[0-9a-f]{64}$/.test(sha256)) {
    throw new Error(translate('更新清单缺少有效的 APK SHA-256，拒绝安装'))
  }
  const { Capacitor } = await import('@capacitor/core')
  if (!installApk || !Capacitor.isPluginAvailable('Filesystem')) {
    throw new Error(translate('原生组件缺失，请重装应用'))
  }
  const path = await downloadPackage(entry)
  await installApk({ path, sha256 })
}

/** Answers the path of the downloaded package. */
async function downloadPackage({ apk, code, size = 0 }: UpdateEntry): Promise<string> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const file = { path: `update-code${code}.apk`, directory: Directory.Cache }
  const startedAt = Date.now()
  const listener = await Filesystem.addListener('progress', ({ url, bytes = 0, contentLength }) => {
    if (url && url !== apk) return
    const elapsedMs = Date.now() - startedAt
    useUpdateStore.setState(({ progress }) => ({
      progress: nextProgress(progress, bytes, contentLength || size, elapsedMs),
    }))
  })
  try {
    const patience = { connectTimeout: SILENCE_LIMIT_MS, readTimeout: SILENCE_LIMIT_MS }
    await Filesystem.downloadFile({ ...file, url: apk, progress: true, ...patience })
  } finally {
    await listener.remove().catch(() => {
      // The package is there all the same.
    })
  }
  const { uri } = await Filesystem.getUri(file)
  return uri.replace(/^file:\/\//, '')
}

function nextProgress(
  previous: UpdateProgressState | null,
  bytes: number,
  total: number,
  elapsedMs: number,
): UpdateProgressState {
  return {
    bytes,
    total,
    avgBps: bytesPerSecond(bytes, elapsedMs),
    slow: previous?.slow || isSlowDownload(bytes, elapsedMs),
  }
}

const bytesPerSecond = (bytes: number, elapsedMs: number): number =>
  elapsedMs > 0 ? (bytes / elapsedMs) * 1000 : 0

function downloadInBrowser({ apk, name }: UpdateEntry): void {
  const link = document.createElement('a')
  link.href = apk
  link.download = `栖川-v${name}.apk`
  link.click()
}
