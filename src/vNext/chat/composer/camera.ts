import type { Photo } from '@capacitor/camera'
import { getNativePlatform } from '../../core/device/platform'

export const CAMERA_PHOTO_MAX_BYTES = 16 * 1024 * 1024
export const CAMERA_IMAGE_TYPES = ['image/jpeg', 'image/png', 'image/webp'] as const

const MAX_SIDE_PX = 2048
const MAX_ADDRESS_CHARS = 4096
/** Under this path the shell serves the device's files to the page. */
const LOCAL_FILE_PREFIX = '/_capacitor_file_'
const SHELL_SCHEMES = ['http:', 'https:', 'capacitor:']
const SHELL_HOSTS = ['localhost', '127.0.0.1', '[::1]']

type CameraErrorCode =
  'INVALID_CAMERA_URI' | 'CAMERA_FILE_UNREADABLE' | 'CAMERA_FILE_TOO_LARGE' | 'INVALID_CAMERA_FILE_TYPE'

const fault = (code: CameraErrorCode) => new Error(code)

export const isUserCancelError = (error: unknown): boolean =>
  error instanceof Error && /user cancell?ed|cancell?ed by user/i.test(error.message)

/** The type to send a photo as, or null for one that is not accepted; what the file says of itself wins. */
export function normalizeCameraMime(format: string, reportedType: string): string | null {
  const reported = (reportedType.split(';')[0] ?? '').trim().toLowerCase()
  const type = reported || `image/${format.toLowerCase().replace(/^jpg$/, 'jpeg')}`
  return CAMERA_IMAGE_TYPES.find(accepted => accepted === type) ?? null
}

/** Takes one photo with the phone shell's camera; null when the user changes their mind. */
export async function captureCameraPhoto(): Promise<File | null> {
  let leftover: string | null = null
  try {
    const { Camera, CameraDirection, CameraResultType, CameraSource } = await import('@capacitor/camera')
    const photo = await Camera.getPhoto({
      source: CameraSource.Camera,
      direction: CameraDirection.Rear,
      resultType: CameraResultType.Uri,
      quality: 90,
      width: MAX_SIDE_PX,
      height: MAX_SIDE_PX,
      correctOrientation: true,
      allowEditing: false,
      saveToGallery: false,
    })
    leftover = cameraTempFilePath(photo)
    return await readPhoto(photo)
  } catch (error) {
    if (isUserCancelError(error)) return null
    throw error
  } finally {
    if (leftover) await removeFile(leftover)
  }
}

async function readPhoto({ webPath = '', format }: Photo): Promise<File> {
  if (!isShellLocalFileUrl(webPath)) throw fault('INVALID_CAMERA_URI')
  const response = await fetch(webPath, { cache: 'no-store', credentials: 'omit', redirect: 'error' })
  if (!response.ok) throw fault('CAMERA_FILE_UNREADABLE')
  if (Number(response.headers.get('content-length')) > CAMERA_PHOTO_MAX_BYTES) {
    throw fault('CAMERA_FILE_TOO_LARGE')
  }
  const blob = await response.blob()
  if (blob.size === 0 || blob.size > CAMERA_PHOTO_MAX_BYTES) throw fault('CAMERA_FILE_TOO_LARGE')
  const type = normalizeCameraMime(format, blob.type)
  if (!type) throw fault('INVALID_CAMERA_FILE_TYPE')
  const extension = type === 'image/jpeg' ? 'jpg' : type.slice('image/'.length)
  return new File([blob], `camera-${Date.now()}.${extension}`, { type })
}

export function isShellLocalFileUrl(address: string): boolean {
  if (address.length > MAX_ADDRESS_CHARS || !URL.canParse(address)) return false
  const { protocol, hostname, username, password, pathname } = new URL(address)
  return (
    SHELL_SCHEMES.includes(protocol) &&
    SHELL_HOSTS.includes(hostname) &&
    username === '' &&
    password === '' &&
    pathname.startsWith(`${LOCAL_FILE_PREFIX}/`)
  )
}

// The names that the camera gives its photos, in the app's own folders.
const TEMP_PHOTOS: Readonly<Record<string, RegExp>> = {
  'android-app':
    /^\/(data\/(data|user\/\d+)|storage\/.+\/Android\/data)\/[^/]+\/(cache|files\/Pictures)\/JPEG_[^/]*\.jpe?g$/i,
  'ios-app': /\/tmp\/photo-\d+\.jpg$/,
}

/** The photo's own temporary file. Null for anything else: only what is surely ours may be deleted. */
export function cameraTempFilePath({
  path = '',
  webPath = '',
}: Pick<Photo, 'path' | 'webPath'>): string | null {
  const isPlainFile = path.length <= MAX_ADDRESS_CHARS && path.startsWith('file:///') && !/[?#]/.test(path)
  if (!isPlainFile || !isShellLocalFileUrl(webPath)) return null
  const file = decoded(path.slice('file://'.length))
  const served = decoded(new URL(webPath).pathname.slice(LOCAL_FILE_PREFIX.length))
  if (file === null || file !== served) return null
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
  const isOdd = /[\\\u0000-\u001f\u007f]/.test(file) || /(^|\/)\.\.?(\/|$)/.test(file)
  return !isOdd && TEMP_PHOTOS[getNativePlatform()]?.test(file) ? path : null
}

function decoded(path: string): string | null {
  try {
    return decodeURIComponent(path)
  } catch {
    return null
  }
}

async function removeFile(path: string): Promise<void> {
  try {
    const { Filesystem } = await import('@capacitor/filesystem')
    await Filesystem.deleteFile({ path })
  } catch {
    // The system empties these folders by itself.
  }
}
