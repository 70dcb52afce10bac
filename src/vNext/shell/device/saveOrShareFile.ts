import { isNativeApp } from '../../core/device/platform'
import { translate } from '../../core/i18n/translate'
import { BUILD_SETTINGS } from '../../core/settings'
import { formatBytes } from '../format'
import { blobToBase64 } from './blobs'
import { isMobileDevice } from './deviceKind'
import { isAbortError } from './failureKind'
import { callMediaSaver, savedFileMessage } from './mediaSaver'

/** The largest file that the page hands to the phone shell. */
export const MAX_NATIVE_SAVE_BYTES = 32 * 1024 * 1024
export const NATIVE_BRIDGE_OVERSIZED = 'NATIVE_BRIDGE_OVERSIZED'
export const LONG_TOAST_MS = 12_000

const DOWNLOAD_ADDRESS_MS = 5000

export interface SaveOptions {
  /** Without it, phones share and computers download. */
  readonly intent?: 'share' | 'save'
}

/** Brings a file to the user's device and answers the toast that says where it went. */
export async function saveOrShareFile(
  blob: Blob,
  fileName: string,
  { intent }: SaveOptions = {},
): Promise<string> {
  const type = guessMimeType(blob, fileName)
  if (isNativeApp()) {
    const saved = await saveInShell(blob, fileName, type)
    if (saved !== null) return saved
  }
  const shared = await shareInBrowser(new File([blob], fileName, { type }), intent)
  if (shared !== null) return shared
  if (intent === 'share') throw new Error(translate('当前浏览器不支持文件分享，请下载后分享'))
  return downloadBlob(blob, fileName)
}

async function saveInShell(blob: Blob, fileName: string, type: string): Promise<string | null> {
  if (blob.size > MAX_NATIVE_SAVE_BYTES) {
    const next =
      '别重新生成，会再扣一次钱。用电脑打开网页版 {host}（同一账号）下载即可；作品图若有「同步」按钮，先点一下。'
    throw oversizedSaveError(blob.size, translate(next, { host: BUILD_SETTINGS.appHost }))
  }
  const data = await blobToBase64(blob)
  if (/^(image|video)\//.test(type)) {
    // Whatever went wrong with the album, the share sheet can still save the file.
    const saved = await callMediaSaver('saveBase64', { data, filename: fileName, mime: type }).catch(
      () => null,
    )
    if (saved) return savedFileMessage(saved)
  }
  return shareThroughShell(data, fileName)
}

/** Offers a file in the phone's share sheet; null where this shell cannot write files. */
export async function shareThroughShell(base64: string, fileName: string): Promise<string | null> {
  const { Capacitor } = await import('@capacitor/core')
  if (!Capacitor.isPluginAvailable('Filesystem')) return null
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const { uri } = await Filesystem.writeFile({
    // A name from elsewhere must not lead out of the cache folder.
    path: fileName.replace(/[/\\]/g, '_'),
    data: base64,
    directory: Directory.Cache,
  })
  if (!Capacitor.isPluginAvailable('Share')) return translate('已保存：{uri}', { uri })
  const { Share } = await import('@capacitor/share')
  try {
    await Share.share({ title: fileName, files: [uri] })
    return translate('已导出，选择保存位置或发送')
  } catch (error) {
    if (isAbortError(error)) return translate('已取消')
    throw error
  }
}

async function shareInBrowser(file: File, intent: SaveOptions['intent']): Promise<string | null> {
  const isWanted = intent === 'share' || (intent !== 'save' && isMobileDevice())
  if (!isWanted || !canShare(file)) return null
  try {
    await navigator.share({ title: file.name, files: [file] })
    return translate('已导出，可选择「存储图像」保存到相册')
  } catch (error) {
    if (isAbortError(error)) return translate('已取消')
    if (intent === 'share') throw error
    // Long after the press the browser refuses to share; the file can still be downloaded.
    return null
  }
}

/** Starts a download and answers its toast. */
export function downloadBlob(blob: Blob, fileName: string): string {
  const url = URL.createObjectURL(blob)
  const link = Object.assign(document.createElement('a'), { href: url, download: fileName })
  document.body.append(link)
  link.click()
  link.remove()
  setTimeout(() => URL.revokeObjectURL(url), DOWNLOAD_ADDRESS_MS)
  return translate('已下载 {filename}', { filename: fileName })
}

let canShareFilesHere: boolean | null = null

/** Whether this browser's share sheet takes files. */
export function canShareFiles(): boolean {
  canShareFilesHere ??= canShare(new File([new Uint8Array(1)], 'probe.png', { type: 'image/png' }))
  return canShareFilesHere
}

function canShare(file: File): boolean {
  try {
    return typeof navigator.share === 'function' && navigator.canShare({ files: [file] })
  } catch {
    return false
  }
}

const MIME_TYPES: ReadonlyMap<string, string> = new Map([
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['webp', 'image/webp'],
  ['gif', 'image/gif'],
  ['mp4', 'video/mp4'],
  ['md', 'text/markdown'],
  ['json', 'application/json'],
])

export function guessMimeType(blob: Blob, fileName: string): string {
  const extension = fileName.slice(fileName.lastIndexOf('.') + 1).toLowerCase()
  return blob.type || (MIME_TYPES.get(extension) ?? 'application/octet-stream')
}

const codeOf = (error: unknown): unknown => (error as { code?: unknown } | null | undefined)?.code

const MEDIA_SAVER_TEXTS: ReadonlyMap<unknown, string> = new Map([
  ['PHOTOS_PERMISSION_DENIED', '未获得相册保存权限，请在系统设置中允许栖川添加照片'],
  ['PHOTOS_SAVE_FAILED', '系统相册未能保存此文件，请检查媒体格式和可用空间'],
  ['MEDIA_TOO_LARGE', '视频超过系统下载通道的 128 MB 上限，请用电脑下载'],
  ['UNSAFE_REDIRECT', '下载地址发生变化，已停止保存，请稍后重试'],
  ['INVALID_MEDIA', '媒体文件无效或为空，无法保存'],
  ['EMPTY_MEDIA', '媒体文件无效或为空，无法保存'],
])

/** What to tell about a failure of the phone's media saver; null for any other error. */
export function nativeMediaSaveErrorText(error: unknown): string | null {
  const text = MEDIA_SAVER_TEXTS.get(codeOf(error))
  return text === undefined ? null : translate(text)
}

export function oversizedSaveError(size: number, next: string): Error & { readonly code: string } {
  const message = translate('这份文件 {size}，超过 App 内保存上限 {limit}。{next}', {
    size: formatBytes(size),
    limit: formatBytes(MAX_NATIVE_SAVE_BYTES),
    next,
  })
  return Object.assign(new Error(message), { code: NATIVE_BRIDGE_OVERSIZED })
}

export function oversizedSaveMessage(error: unknown): string | null {
  return error instanceof Error && codeOf(error) === NATIVE_BRIDGE_OVERSIZED ? error.message : null
}

/** The arguments of the toast for a failed save; the long way out of an oversized file stays longer. */
export function saveErrorToast(error: unknown, fallback: string): [text: string, durationMs?: number] {
  const oversized = oversizedSaveMessage(error)
  return oversized === null ? [nativeMediaSaveErrorText(error) ?? fallback] : [oversized, LONG_TOAST_MS]
}

/** The user called the save off: callers show no toast. */
export const isCancelledText = (text: string): boolean => text === translate('已取消')
