import { isNativeApp } from '../../../core/device/platform'
import { translate } from '../../../core/i18n/translate'
import { type SaveOutcome, saveOutcome } from './saveOutcome'

export interface SavedMedia {
  /** "gallery" is the photo album, anything else the downloads folder. */
  readonly target: string
  readonly displayPath: string
}

/** The application's own plugin in the phone shell; it fails with coded errors. */
export interface MediaSaverPlugin {
  saveBase64(options: { data: string; filename: string; mime: string }): Promise<SavedMedia>
  /** Fetches the file itself, so that large ones need not cross the bridge. */
  saveUrl(options: {
    url: string
    filename: string
    mime: string
    headers: Readonly<Record<string, string>>
  }): Promise<SavedMedia>
}

/** What the plugin answers, or null where this device does not offer the call. */
export async function callMediaSaver<Call extends keyof MediaSaverPlugin>(
  call: Call,
  options: Parameters<MediaSaverPlugin[Call]>[0],
): Promise<SavedMedia | null> {
  if (!isNativeApp()) return null
  const { ExceptionCode, registerPlugin } = await import('@capacitor/core')
  plugin ??= registerPlugin<MediaSaverPlugin>('MediaSaver')
  try {
    return await (plugin[call] as (options: unknown) => Promise<SavedMedia>)(options)
  } catch (error) {
    if ((error as { code?: unknown } | null)?.code === ExceptionCode.Unimplemented) return null
    throw error
  }
}

let plugin: MediaSaverPlugin | null = null

export function savedFileMessage({ target, displayPath }: SavedMedia): string {
  return translate(target === 'gallery' ? '已保存到相册（{path}）' : '已保存到「下载」（{path}）', {
    path: displayPath,
  })
}

/** Lets the phone fetch and keep the file; null where the caller must fetch and save it another way. */
export async function saveUrlToDevice(
  { url, headers }: { readonly url: string; readonly headers: Readonly<Record<string, string>> },
  fileName: string,
  mime: string,
): Promise<SaveOutcome | null> {
  const saved = await callMediaSaver('saveUrl', { url, filename: fileName, mime, headers })
  return saved && saveOutcome('saved', savedFileMessage(saved))
}
