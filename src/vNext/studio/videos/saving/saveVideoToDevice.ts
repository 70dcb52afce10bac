import type { ImageContentHandle, ImageContentRequest } from '../../../core/api/types'
import { isNativeApp } from '../../../core/device/platform'
import { translate } from '../../../core/i18n/translate'
import { isHttp401Error } from '../../../shell/kit/device/failureKind'
import { saveUrlToDevice } from '../../../shell/kit/device/mediaSaver'
import { saveOrShareFile } from '../../../shell/kit/device/saveOrShareFile'
import {
  MAX_NATIVE_SAVE_BYTES,
  nativeMediaSaveErrorText,
  type SaveOutcome,
} from '../../../shell/kit/device/saveOutcome'
import type { RelayTtl } from '../../works/retention'
import { oversizedVideoError } from './saveFailures'

const VIDEO_TYPE = 'video/mp4'

export interface VideoToSave {
  /** What a downloader outside the page needs. */
  readonly request: ImageContentRequest
  /** The same with a fresh token. */
  readonly refreshedRequest: () => Promise<ImageContentRequest>
  /** Starts the download through the page. */
  readonly openContent: () => Promise<ImageContentHandle>
  /** Tells where else the video can be had, should it be too large. */
  readonly cloud: RelayTtl
}

/**
 * Saves a finished video. A phone fetches it itself, straight into the album; where it cannot, the page does
 * and hands it over, which in the phone shell works up to a limit.
 */
export async function saveVideoToDevice(video: VideoToSave): Promise<SaveOutcome> {
  const fileName = translate('栖川视频-{ts}.mp4', { ts: videoFileTimestamp(new Date()) })
  const direct = await saveDirectly(video, fileName)
  if (direct.outcome) return direct.outcome

  const checkSize = (size: number | null) => {
    if (!isNativeApp() || size === null || size <= MAX_NATIVE_SAVE_BYTES) return null
    return oversizedVideoError(size, video.cloud, direct.failure)
  }
  const content = await video.openContent()
  const tooLarge = checkSize(content.declaredSize)
  if (tooLarge) {
    await content.discard()
    throw tooLarge
  }
  const blob = await content.read()
  const tooLargeAfterAll = checkSize(blob.size)
  if (tooLargeAfterAll) throw tooLargeAfterAll
  return saveOrShareFile(blob, fileName)
}

interface DirectSave {
  /** Null where this device cannot fetch files itself. */
  readonly outcome?: SaveOutcome | null
  readonly failure?: unknown
}

/** A failure that another way may get round is answered; one that the user must deal with is thrown. */
async function saveDirectly(
  { request, refreshedRequest }: VideoToSave,
  fileName: string,
): Promise<DirectSave> {
  try {
    return { outcome: await saveUrlToDevice(request, fileName, VIDEO_TYPE) }
  } catch (failure) {
    if (nativeMediaSaveErrorText(failure) !== null) throw failure
    if (!isHttp401Error(failure)) return { failure }
  }
  const refreshed = await refreshedRequest()
  try {
    return { outcome: await saveUrlToDevice(refreshed, fileName, VIDEO_TYPE) }
  } catch (failure) {
    if (nativeMediaSaveErrorText(failure) !== null || isHttp401Error(failure)) throw failure
    return { failure }
  }
}

/** The local time as "20260314-093005". */
export function videoFileTimestamp(date: Date): string {
  const joined = (...parts: number[]) => parts.map(part => String(part).padStart(2, '0')).join('')
  const day = joined(date.getFullYear(), date.getMonth() + 1, date.getDate())
  return `${day}-${joined(date.getHours(), date.getMinutes(), date.getSeconds())}`
}
