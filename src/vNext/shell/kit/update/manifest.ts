import { logDiagnostic } from '../../../core/diagnostics/log'
import { isRecord } from '../../../core/isRecord'
import { isAllowedAppleUrl, isAppleAppId, isOfficialApkUrl } from './addresses'
import { UPDATE_PUBLIC_KEY_HEX, verifyUpdateSignature } from './signature'
import { parseVersionParts, type Version } from './versions'

/** From this version on only manifests with a new signature, which covers the package's digest, are taken. */
export const SIGNATURE_REQUIRED_FROM_CODE = 19

const MANIFEST_ERRORS = {
  INVALID_MANIFEST: '版本清单格式不正确',
  BAD_SIGNATURE: '更新校验失败，已忽略（可能被篡改）',
  APK_HASH_REQUIRED: '更新清单缺少 APK SHA-256，已拒绝',
  V2_SIGNATURE_REQUIRED: '此版本更新清单缺少新版签名，已拒绝',
  SIGNATURE_REQUIRED: '更新清单缺少新版签名，已拒绝',
  UNSAFE_UNSIGNED_MANIFEST: '未签名清单只允许官网 HTTPS 下载，且不能要求强制最低版本',
} as const

export type UpdateManifestErrorCode = keyof typeof MANIFEST_ERRORS

export class UpdateManifestError extends Error {
  override readonly name = 'UpdateManifestError'
  readonly userMessage: string

  constructor(readonly code: UpdateManifestErrorCode) {
    super(MANIFEST_ERRORS[code])
    this.userMessage = MANIFEST_ERRORS[code]
  }
}

export interface IosUpdate {
  readonly code: Version
  readonly name: string
  readonly url: string
  readonly changelog?: string
  readonly appId?: string
}

export interface UpdateInfo {
  readonly code: number
  readonly name: string
  readonly apk: string
  /** Plain text: nothing signs it. */
  readonly changelog?: string
  readonly size?: number
  /** Installed versions below this one must update. */
  readonly minCode?: number
  readonly publishedAt?: number
  readonly sha256?: string
  readonly sig?: string
  readonly sigV2?: string
  readonly ios?: IosUpdate
}

export interface UpdateManifestVerdict {
  readonly info: UpdateInfo
  readonly signature: 'verified-v2' | 'verified-v1-transition' | 'unsigned-transition'
}

export interface VerifyOptions {
  readonly signatureRequiredFromCode?: number
  readonly publicKeyHex?: string
}

type Fields = Readonly<Record<string, unknown>>

const VERSION_NAME = /^[A-Za-z0-9][A-Za-z0-9._+-]{0,63}$/

export function parseUpdateManifest(text: string): UpdateInfo {
  const manifest = parseFields(text)
  const android = asFields(manifest?.android)
  if (!android) throw new UpdateManifestError('INVALID_MANIFEST')
  const { versionCode, versionName, url, size, minCode, sha256, sig, sigV2, notes, publishedAt } = android
  const apk = typeof url === 'string' ? url.trim() : ''
  const isValid =
    isCount(versionCode) &&
    versionCode >= 1 &&
    isText(versionName) &&
    VERSION_NAME.test(versionName) &&
    isOfficialApkUrl(apk) &&
    isAbsentOr(isCount, size) &&
    isAbsentOr(isCount, minCode) &&
    isAbsentOr(isSha256, sha256) &&
    isAbsentOr(isFilled, sig) &&
    isAbsentOr(isFilled, sigV2)
  if (!isValid) throw new UpdateManifestError('INVALID_MANIFEST')

  const ios = parseIosUpdateBlock(manifest?.ios)
  return {
    code: versionCode,
    name: versionName,
    apk,
    ...(isText(notes) && notes !== '' && { changelog: notes }),
    ...(size !== undefined && { size }),
    ...(minCode !== undefined && { minCode }),
    ...(typeof publishedAt === 'number' && Number.isFinite(publishedAt) && { publishedAt }),
    ...(sha256 !== undefined && { sha256 }),
    ...(sig !== undefined && { sig: sig.trim() }),
    ...(sigV2 !== undefined && { sigV2: sigV2.trim() }),
    ...(ios && { ios }),
  }
}

/** Never fatal: a manifest without a sound block has no update for iPhones. */
export function parseIosUpdateBlock(block: unknown): IosUpdate | undefined {
  const fields = asFields(block)
  if (!fields) return undefined
  const { versionCode, versionName, url, notes, appId } = fields
  const name = isText(versionName) ? versionName.trim() : ''
  const address = isText(url) ? url.trim() : ''
  if (!isVersion(versionCode) || !VERSION_NAME.test(name) || !isAllowedAppleUrl(address)) {
    logDiagnostic('warn', 'update', 'latest.json 的 ios 块格式不正确，已忽略')
    return undefined
  }
  const id = typeof appId === 'number' ? String(appId) : appId
  return {
    code: versionCode,
    name,
    url: address,
    ...(isText(notes) && notes !== '' && { changelog: notes }),
    ...(isAppleAppId(id) && { appId: id }),
  }
}

/** Says how far a manifest can be trusted, and keeps of it only what that trust covers. */
export async function verifyUpdateManifest(
  text: string,
  {
    signatureRequiredFromCode = SIGNATURE_REQUIRED_FROM_CODE,
    publicKeyHex = UPDATE_PUBLIC_KEY_HEX,
  }: VerifyOptions = {},
): Promise<UpdateManifestVerdict> {
  const info = parseUpdateManifest(text)
  const requireSignature = async (signature: string, payload: string) => {
    const result = await verifyUpdateSignature(signature, payload, publicKeyHex)
    if (result !== 'ok') throw new UpdateManifestError('BAD_SIGNATURE')
  }

  if (info.sigV2 !== undefined) {
    await requireSignature(info.sigV2, payloadV2(info))
    if (info.sha256 === undefined) throw new UpdateManifestError('APK_HASH_REQUIRED')
    return { info, signature: 'verified-v2' }
  }

  const { sha256: _unsignedDigest, ...withoutDigest } = info
  if (info.sig !== undefined) {
    await requireSignature(info.sig, payloadV1(info))
    if (info.code >= signatureRequiredFromCode) throw new UpdateManifestError('V2_SIGNATURE_REQUIRED')
    return { info: withoutDigest, signature: 'verified-v1-transition' }
  }

  if (info.code >= signatureRequiredFromCode) throw new UpdateManifestError('SIGNATURE_REQUIRED')
  const { minCode = 0, ...unforced } = withoutDigest
  if (minCode > 0) throw new UpdateManifestError('UNSAFE_UNSIGNED_MANIFEST')
  return { info: unforced, signature: 'unsigned-transition' }
}

const signedLines = ({ code, name, apk, size = 0, minCode = 0 }: UpdateInfo) => [
  code,
  name,
  apk,
  size,
  minCode,
]
// A fixed name: signatures in use begin with it.
const payloadV1 = (info: UpdateInfo) => ['parley-update-v1', ...signedLines(info)].join('\n')
const payloadV2 = (info: UpdateInfo) =>
  ['qichuan-update-v2', ...signedLines(info), info.sha256 ?? ''].join('\n')

function parseFields(text: string): Fields | null {
  try {
    return asFields(JSON.parse(text))
  } catch {
    return null
  }
}

const asFields = (value: unknown): Fields | null => (isRecord(value) ? value : null)

const isText = (value: unknown): value is string => typeof value === 'string'
const isFilled = (value: unknown): value is string => isText(value) && value.trim() !== ''
const isSha256 = (value: unknown): value is string => isText(value) && /^[0-9a-f]{64}$/.test(value)
const isCount = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) >= 0
const isVersion = (value: unknown): value is Version => parseVersionParts(value) !== null

/** A field that is null was given, and given wrongly. */
function isAbsentOr<T>(isValid: (value: unknown) => value is T, value: unknown): value is T | undefined {
  return value === undefined || isValid(value)
}
