import { cutText } from '../../core/cutText'
import { isNativeApp } from '../../core/device/platform'
import { translate } from '../../core/i18n/translate'
import { downloadBlob, shareThroughShell } from '../../shell/kit/device/saveOrShareFile'
import type { SaveOutcome } from '../../shell/kit/device/saveOutcome'

/** A file name made of a title, without extension. */
export function exportFileName(title: string, fallback = '栖川回答'): string {
  const name = title.replace(/[\\/:*?"<>|\n\r]/g, '_').trim()
  return cutText(name, 40) || translate(fallback)
}

/** Hands the file to the phone's share sheet, or downloads it. */
export async function saveBase64(fileName: string, base64: string, mime: string): Promise<SaveOutcome> {
  const shared = isNativeApp() ? await shareThroughShell(base64, fileName) : null
  if (shared !== null) return shared
  const bytes = Uint8Array.from(atob(base64), char => char.charCodeAt(0))
  return downloadBlob(new Blob([bytes], { type: mime }), fileName)
}
