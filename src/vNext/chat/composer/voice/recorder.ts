import { getNativePlatform } from '../../../core/device/platform'
import { toApiError } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { readBlobAsDataUrl } from '../../../shell/kit/device/blobs'

const RECORDING_BITRATE = 32_000
const RECORDING_TYPES = [
  'audio/webm;codecs=opus',
  'audio/ogg;codecs=opus',
  'audio/webm',
  'audio/ogg',
  'audio/mp4',
] as const

export type RecordErrorCode = 'UNSUPPORTED' | 'PERMISSION_DENIED' | 'NO_MICROPHONE' | 'RECORD_FAILED'

export class RecordError extends Error {
  override readonly name = 'RecordError'
  readonly code: RecordErrorCode

  constructor(code: RecordErrorCode, message: string) {
    super(message)
    this.code = code
  }
}

export interface VoiceRecording {
  /** Ends the recording and answers it as a data URL. */
  stop(): Promise<string>
  cancel(): void
}

export const canRecordAudio = (): boolean =>
  typeof globalThis.MediaRecorder === 'function' &&
  typeof globalThis.navigator?.mediaDevices?.getUserMedia === 'function'

/** None: the recorder chooses itself. */
export const pickRecordingMimeType = (): string | undefined =>
  RECORDING_TYPES.find(type => MediaRecorder.isTypeSupported?.(type))

const DEVICE_ERRORS: ReadonlyMap<string, readonly [RecordErrorCode, string]> = new Map([
  ['NotAllowedError', ['PERMISSION_DENIED', '麦克风权限被拒绝']],
  ['SecurityError', ['PERMISSION_DENIED', '麦克风权限被拒绝']],
  ['NotFoundError', ['NO_MICROPHONE', '没有找到可用的麦克风']],
  ['OverconstrainedError', ['NO_MICROPHONE', '没有找到可用的麦克风']],
])

export function toRecordError(error: unknown): RecordError {
  if (error instanceof RecordError) return error
  const name = typeof error === 'object' && error !== null && 'name' in error ? String(error.name) : ''
  const [code, message] = DEVICE_ERRORS.get(name) ?? (['RECORD_FAILED', '录音失败'] as const)
  return new RecordError(code, message)
}

const PERMISSION_TEXTS = {
  'android-app': '没有麦克风权限，请到系统设置 → 应用 → 栖川 → 权限中允许麦克风后重试',
  'ios-app': '没有麦克风权限，请到系统设置 → 隐私与安全性 → 麦克风中允许栖川后重试',
  'native-app': '没有麦克风权限，请到系统设置中允许栖川使用麦克风后重试',
  web: '没有麦克风权限，请在浏览器设置里允许后重试',
} as const

export const micPermissionText = (): string => translate(PERMISSION_TEXTS[getNativePlatform()])

/** What the user reads when speaking did not work. */
export function recordErrorText(error: unknown): string {
  if (!(error instanceof RecordError)) return toApiError(error).message
  switch (error.code) {
    case 'PERMISSION_DENIED':
      return micPermissionText()
    case 'NO_MICROPHONE':
      return translate('没有找到可用的麦克风')
    case 'UNSUPPORTED':
      return translate('当前浏览器不支持语音输入')
    case 'RECORD_FAILED':
      return translate('录音失败，请重试')
  }
}

export function recordingToDataUrl(blob: Blob): Promise<string> {
  return readBlobAsDataUrl(blob).catch(() => {
    throw new RecordError('RECORD_FAILED', '录音读取失败')
  })
}

const abortError = () => new DOMException('Recording cancelled', 'AbortError')

export async function startVoiceRecording(signal: AbortSignal): Promise<VoiceRecording> {
  if (signal.aborted) throw abortError()
  if (!canRecordAudio()) throw new RecordError('UNSUPPORTED', '当前浏览器不支持录音')
  const audio = { echoCancellation: true, noiseSuppression: true, autoGainControl: true }
  const stream = await navigator.mediaDevices.getUserMedia({ audio }).catch(error => {
    throw toRecordError(error)
  })
  const release = () => {
    for (const track of stream.getTracks()) track.stop()
  }
  if (signal.aborted) {
    release()
    throw abortError()
  }
  try {
    return record(stream, release)
  } catch (error) {
    release()
    throw toRecordError(error)
  }
}

function record(stream: MediaStream, release: () => void): VoiceRecording {
  const mimeType = pickRecordingMimeType()
  const recorder = new MediaRecorder(stream, {
    ...(mimeType && { mimeType }),
    audioBitsPerSecond: RECORDING_BITRATE,
  })
  let chunks: Blob[] = []
  let isCancelled = false
  let result: Promise<string> | null = null
  recorder.addEventListener('dataavailable', ({ data }) => {
    if (data.size > 0 && !isCancelled) chunks.push(data)
  })
  recorder.start()

  const finish = async () => {
    try {
      if (recorder.state !== 'inactive') {
        await new Promise(resolve => {
          recorder.addEventListener('stop', resolve, { once: true })
          recorder.addEventListener('error', resolve, { once: true })
          recorder.stop()
        })
      }
      if (isCancelled) throw new RecordError('RECORD_FAILED', '录音已取消')
      const blob = new Blob(chunks, { type: recorder.mimeType || chunks[0]?.type || 'audio/webm' })
      if (blob.size === 0) throw new RecordError('RECORD_FAILED', '没有录到声音')
      return await recordingToDataUrl(blob)
    } finally {
      release()
    }
  }

  return {
    stop() {
      result ??= finish()
      return result
    },
    cancel() {
      isCancelled = true
      try {
        if (recorder.state !== 'inactive') recorder.stop()
      } catch {
        // It ended by itself in the meantime.
      }
      chunks = []
      release()
    },
  }
}
