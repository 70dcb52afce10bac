import { getNativePlatform } from '../../../core/device/platform'
import { APP_BUILD, logDiagnostic } from '../../../core/diagnostics/log'
import { UPDATE_MANIFEST_URL } from './addresses'
import {
  SIGNATURE_REQUIRED_FROM_CODE,
  type UpdateInfo,
  UpdateManifestError,
  type UpdateManifestVerdict,
  verifyUpdateManifest,
} from './manifest'
import { compareVersions, parseVersionParts, type Version } from './versions'

export const UPDATE_CHECK_TIMEOUT_MS = 30_000

/** The update offered to this device. On an iPhone `apk` is the address of the app's page. */
export interface UpdateEntry extends Omit<UpdateInfo, 'code' | 'ios'> {
  readonly code: Version
  readonly appId?: string
}

/** Null when the server publishes no manifest. */
export async function fetchUpdateManifest(
  fetchFn: typeof fetch = fetch,
): Promise<UpdateManifestVerdict | null> {
  const text = await fetchManifestText(fetchFn)
  if (text === null) return null
  try {
    const verdict = await verifyUpdateManifest(text)
    logTransition(verdict)
    return verdict
  } catch (error) {
    if (error instanceof UpdateManifestError) {
      logDiagnostic('error', 'update', `${error.code}：${error.userMessage}`)
    }
    throw error
  }
}

/** The entry for this device when it is newer than what is installed. */
export async function pickAvailableUpdate(
  verdict: UpdateManifestVerdict | null,
): Promise<UpdateEntry | null> {
  const entry = verdict && selectPlatformUpdate(verdict.info)
  return entry && (await isNewerThanInstalled(entry)) ? entry : null
}

export const isIosShell = (): boolean => getNativePlatform() === 'ios-app'

export function selectPlatformUpdate(info: UpdateInfo, isIos = isIosShell()): UpdateEntry | null {
  if (!isIos) return info
  if (!info.ios) return null
  const { url, ...entry } = info.ios
  return {
    ...entry,
    apk: url,
    ...(info.publishedAt !== undefined && { publishedAt: info.publishedAt }),
  }
}

export async function isNewerThanInstalled({ code }: UpdateEntry): Promise<boolean> {
  if (isIosShell()) return compareVersions(code, await getInstalledIosBuild()) === 1
  return typeof code === 'number' && Number.isSafeInteger(code) && code > APP_BUILD.code
}

export async function getInstalledIosBuild(): Promise<Version> {
  try {
    const { App } = await import('@capacitor/app')
    const { build } = await App.getInfo()
    return parseVersionParts(build) ? build : APP_BUILD.code
  } catch {
    return APP_BUILD.code
  }
}

export const isForcedUpdate = ({ minCode = 0 }: UpdateEntry): boolean => minCode > APP_BUILD.code

async function fetchManifestText(fetchFn: typeof fetch): Promise<string | null> {
  const controller = new AbortController()
  const timer = setTimeout(
    () => controller.abort(new DOMException('更新检查超时', 'TimeoutError')),
    UPDATE_CHECK_TIMEOUT_MS,
  )
  try {
    const response = await fetchFn(UPDATE_MANIFEST_URL, {
      headers: { Accept: 'application/json' },
      cache: 'no-store',
      credentials: 'omit',
      redirect: 'error',
      signal: controller.signal,
    })
    if (response.status === 404) return null
    if (!response.ok) throw new Error(`HTTP ${response.status}`)
    return await response.text()
  } finally {
    clearTimeout(timer)
  }
}

function logTransition({ signature, info }: UpdateManifestVerdict): void {
  if (signature === 'unsigned-transition') {
    logDiagnostic('warn', 'update', `收到未签名的过渡清单（仅允许 code < ${SIGNATURE_REQUIRED_FROM_CODE}）`)
  }
  if (signature === 'verified-v1-transition') {
    logDiagnostic('warn', 'update', `收到仅含 v1 签名的过渡清单（code ${info.code}）`)
  }
}
