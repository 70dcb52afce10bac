import { isNativeApp } from '../../../core/device/platform'
import { translate } from '../../../core/i18n/translate'
import { BUILD_SETTINGS } from '../../../core/settings'
import { blobToBase64 } from './blobs'
import { isMobileDevice } from './deviceKind'
import { isAbortError } from './failureKind'
import { callMediaSaver, savedFileMessage } from './mediaSaver'
import {
  cancelledSave,
  MAX_NATIVE_SAVE_BYTES,
  oversizedSaveError,
  type SaveOutcome,
  saveOutcome,
} from './saveOutcome'

/** iPhones ask first whether to download, and read the file only then. */
const DOWNLOAD_ADDRESS_MS = 60_000

export interface SaveOptions {
  /** Without it, phones share and computers download. */
  readonly intent?: 'share' | 'save'
}

/** Brings a file to the user's device; `reportSave` tells them how it went. */
export async function saveOrShareFile(
  blob: Blob,
  fileName: string,
  { intent }: SaveOptions = {},
): Promise<SaveOutcome> {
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

async function saveInShell(blob: Blob, fileName: string, type: string): Promise<SaveOutcome | null> {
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
    if (saved) return saveOutcome('saved', savedFileMessage(saved))
  }
  return shareThroughShell(data, fileName)
}

/** Offers a file in the phone's share sheet; null where this shell cannot write files. */
export async function shareThroughShell(base64: string, fileName: string): Promise<SaveOutcome | null> {
  const { Capacitor } = await import('@capacitor/core')
  if (!Capacitor.isPluginAvailable('Filesystem')) return null
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const { uri } = await Filesystem.writeFile({
    // A name from elsewhere must not lead out of the cache folder.
    path: fileName.replace(/[/\\]/g, '_'),
    data: base64,
    directory: Directory.Cache,
  })
  if (!Capacitor.isPluginAvailable('Share')) {
    return saveOutcome('saved', translate('已保存：{uri}', { uri }))
  }
  const { Share } = await import('@capacitor/share')
  try {
    await Share.share({ title: fileName, files: [uri] })
    return saveOutcome('shared', translate('已导出，选择保存位置或发送'))
  } catch (error) {
    if (isAbortError(error)) return cancelledSave()
    throw error
  }
}

async function shareInBrowser(file: File, intent: SaveOptions['intent']): Promise<SaveOutcome | null> {
  const isWanted = intent === 'share' || (intent !== 'save' && isMobileDevice())
  if (!isWanted || !canShare(file)) return null
  try {
    await navigator.share({ title: file.name, files: [file] })
    return saveOutcome('shared', translate('已导出，可选择「存储图像」保存到相册'))
  } catch (error) {
    if (isAbortError(error)) return cancelledSave()
    if (intent === 'share') throw error
    // Long after the press the browser refuses to share; the file can still be downloaded.
    return null
  }
}

export function downloadBlob(blob: Blob, fileName: string): SaveOutcome {
  const url = URL.createObjectURL(blob)
  const link = Object.assign(document.createElement('a'), { href: url, download: fileName })
  document.body.append(link)
  link.click()
  link.remove()
  setTimeout(() => URL.revokeObjectURL(url), DOWNLOAD_ADDRESS_MS)
  return saveOutcome('downloaded', translate('已下载 {filename}', { filename: fileName }))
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
