import { toApiError } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { formatBytes } from '../format'
import type { ShowToast } from '../ui'
import { isNoSpaceError } from './failureKind'

/** How saving a file ended, with the text that tells the user. */
export interface SaveOutcome {
  /** "shared" means handed to the share sheet, where the user chooses what becomes of the file. */
  readonly kind: 'saved' | 'shared' | 'downloaded' | 'cancelled'
  readonly text: string
}

export const saveOutcome = (kind: SaveOutcome['kind'], text: string): SaveOutcome => ({ kind, text })
export const cancelledSave = (): SaveOutcome => saveOutcome('cancelled', translate('已取消'))

/**
 * Tells the user how a save went and answers whether the file reached them. A failure without a text of its
 * own shows `failureText`, or what the error says.
 */
export async function reportSave(
  toast: ShowToast,
  save: Promise<SaveOutcome>,
  failureText?: string,
): Promise<boolean> {
  try {
    const { kind, text } = await save
    toast(text)
    return kind !== 'cancelled'
  } catch (error) {
    const fallback = failureText ?? (toApiError(error).message || translate('保存失败，请重试'))
    toast(...saveErrorToast(error, fallback))
    return false
  }
}

/** The largest file that the page hands to the phone shell. */
export const MAX_NATIVE_SAVE_BYTES = 32 * 1024 * 1024
export const NATIVE_BRIDGE_OVERSIZED = 'NATIVE_BRIDGE_OVERSIZED'
export const LONG_TOAST_MS = 12_000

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

export const noSpaceText = (error: unknown): string | null =>
  isNoSpaceError(error) ? translate('手机存储空间不足，清出一些空间后再试') : null

/** The arguments of the toast for a failed save; the long way out of an oversized file stays longer. */
export function saveErrorToast(error: unknown, fallback: string): [text: string, durationMs?: number] {
  const oversized = oversizedSaveMessage(error)
  if (oversized !== null) return [oversized, LONG_TOAST_MS]
  return [nativeMediaSaveErrorText(error) ?? noSpaceText(error) ?? fallback]
}
