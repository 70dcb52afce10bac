import { isStaleChunkError } from '../../core/diagnostics/recovery'

/** Why the application did not start, with the text key that tells the user. */
export const BOOT_ERROR_TEXTS = {
  'stale-bundle': '栖川刚发布了新版本，当前页面还是旧的，重新载入即可继续。',
  network: '网络没连上，检查一下网络（或正在使用的代理/加速器）后重试。',
  storage: '这台设备的安全存储打不开，无法安全地保存登录状态。重启应用通常能恢复。',
  'site-storage': '浏览器不让本站保存数据，登录状态留不住；请在浏览器设置里允许本站的 Cookie 后重试',
  unknown: '栖川没能正常启动。重新载入一次通常就好了。',
} as const

export type BootErrorKind = keyof typeof BOOT_ERROR_TEXTS

export function classifyBootError(message: string): BootErrorKind {
  // First: a part of an old build that is gone also reports a failed fetch.
  if (isStaleChunkError(message)) return 'stale-bundle'
  if (/failed to fetch|networkerror|load failed/i.test(message)) return 'network'
  return /keystore|storage/i.test(message) ? 'storage' : 'unknown'
}
