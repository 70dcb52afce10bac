import { translate } from '../../../core/i18n/translate'
import { BUILD_SETTINGS } from '../../../core/settings'
import { isNoSpaceError } from '../../../shell/kit/device/failureKind'
import { oversizedSaveError } from '../../../shell/kit/device/saveOutcome'
import type { RelayTtl } from '../../works/retention'

// Why a phone could not fetch a video itself, and what the user can do instead. Phones report failures in
// many forms: as errors, as records with a code, as bare texts.

/** What Android's downloader reports as its whole message. */
const NATIVE_EXCEPTION_TEXTS: ReadonlyMap<string, string> = new Map([
  ['SocketTimeoutException', '下载超时'],
  ['ConnectException', '连不上服务器'],
  ['UnknownHostException', '连不上服务器（域名解析失败）'],
  ['SSLException', '安全连接被中断'],
  ['SSLHandshakeException', '安全连接被中断'],
  ['EOFException', '下载中途断流'],
  ['IOException', '读写中断'],
])

const TRANSIENT =
  /timeout|timed out|超时|unknownhost|connect|network|网络|中断|reset|unreachable|eofexception/i

const fieldOf = (error: unknown, name: 'code' | 'message'): unknown =>
  typeof error === 'object' && error !== null ? (error as Record<string, unknown>)[name] : undefined

function messageOf(error: unknown): string {
  if (typeof error === 'object' && error !== null) return String(fieldOf(error, 'message') ?? '')
  return String(error ?? '')
}

export function httpStatusOfError(error: unknown): number | null {
  const status =
    /^HTTP_(\d{3})$/.exec(String(fieldOf(error, 'code'))) ?? /HTTP\D{0,3}(\d{3})/.exec(messageOf(error))
  return status ? Number(status[1]) : null
}

export function nativeSaveReason(error: unknown): string {
  const message = messageOf(error).trim()
  const known = NATIVE_EXCEPTION_TEXTS.get(message)
  if (known) return translate(known)
  const code = fieldOf(error, 'code')
  if (message) return message
  return code ? translate('原生保存返回 {code}', { code: String(code) }) : translate('原生保存没有说明原因')
}

/** Whether the same save may well succeed a moment later. */
export function isTransientSaveError(error: unknown): boolean {
  const status = httpStatusOfError(error)
  return status === null ? TRANSIENT.test(messageOf(error)) : [408, 429].includes(status) || status >= 500
}

/** `failure` is undefined where the phone offers no direct download. */
export function directSaveFailureText(failure: unknown): string {
  if (failure === undefined) {
    return translate(
      '你这台手机上的栖川 App 还没有「由系统直接下载进相册」的新通道（那条路不受这个上限）：请先把 App 更新到最新版，再存一次。',
    )
  }
  const reason = nativeSaveReason(failure)
  if (isNoSpaceError(failure)) {
    return translate(
      '这条成片本该由系统直接下载进相册，这次没成：{reason}。清出一些手机存储空间后，再点一次「保存」就行。',
      { reason },
    )
  }
  if (isTransientSaveError(failure)) {
    return translate(
      '这条成片本该由系统直接下载进相册，这次没成：{reason}。这类故障多半是一时的，换个网络或过一会儿再点一次「保存」通常就好。',
      { reason },
    )
  }
  return translate('这条成片本该由系统直接下载进相册，这次没成：{reason}。', { reason })
}

const CLOUD_HINTS = {
  synced:
    '这条成片已经同步到云端中转箱（{remain}）：现在用电脑打开栖川网页版 {host}，登录同一个账号，在「视频」里直接下载即可——这条记录上没有「同步」按钮，是因为它已经同步过了。',
  staged:
    '这条成片还没同步、别的设备看不到（{remain}可同步）：先点这条记录上的「同步」按钮，再用电脑打开栖川网页版 {host} 登录同一个账号下载，同步后云端保留 72 小时。',
  legacy:
    '这是一条老记录，卡片上没有「同步」按钮：请用电脑打开栖川网页版 {host}，登录同一个账号在「视频」里找这条片子下载；那边也找不到的话，就只能重新生成一次。',
  expired: '这条成片的云端副本已经过期、取不回来了，只能重新生成一次。',
} as const satisfies Record<RelayTtl['kind'], string>

/** People type it without the scheme. */
const WEB_HOST = BUILD_SETTINGS.appHost.replace(/^https?:\/\//, '')

/** Where else the video can be had. */
export const videoCloudHint = (cloud: RelayTtl): string =>
  translate(CLOUD_HINTS[cloud.kind], {
    host: WEB_HOST,
    remain: 'remain' in cloud ? cloud.remain : '',
  })

export const oversizedVideoError = (size: number, cloud: RelayTtl, failure: unknown): Error =>
  oversizedSaveError(size, directSaveFailureText(failure) + videoCloudHint(cloud))
