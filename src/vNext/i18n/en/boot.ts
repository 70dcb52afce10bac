export const EN_BOOT_TEXTS = {
  'common.language': 'Language',
  '正在启动栖川…': 'Starting Qichuan…',
  '比平时慢一些，可能是网络不稳。可以再等等，或者重新载入。':
    'Slower than usual — the network may be shaky. Wait a bit, or reload.',
  '栖川刚发布了新版本，当前页面还是旧的，重新载入即可继续。':
    'Qichuan just shipped an update and this page is the old build — reload to continue.',
  '网络没连上，检查一下网络（或正在使用的代理/加速器）后重试。':
    'No network connection. Check your network (or any proxy/VPN in use) and retry.',
  '这台设备的安全存储打不开，无法安全地保存登录状态。重启应用通常能恢复。':
    'Secure storage on this device won’t open, so sign-in can’t be saved safely. Restarting the app usually fixes it.',
  '栖川没能正常启动。重新载入一次通常就好了。': 'Qichuan didn’t start properly. Reloading usually fixes it.',
  重新载入: 'Reload',
  清缓存后重进: 'Clear cache and re-enter',
  详细信息: 'Details',
  收起详细信息: 'Hide details',
} as const satisfies Readonly<Record<string, string>>
