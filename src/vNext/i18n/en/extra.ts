/** Texts that stand in none of the areas. */
export const EN_EXTRA_TEXTS = {
  'iOS 更新链接不合法，请稍后重新检查更新':
    'The iOS update link is not valid. Please check for updates again later.',
  '更新版本或下载地址不合法，请重新检查更新':
    'The update’s version or download address is not valid. Please check for updates again.',
  '更新清单缺少有效的 APK SHA-256，拒绝安装': 'The update has no valid checksum, so it was not installed.',
  '原生组件缺失，请重装应用': 'Part of the app is missing. Please reinstall it.',
  '· **xAI** — Grok 系，快人快语，最新的消息问它就对了':
    '· **xAI** — Grok: quick and direct, and a good one to ask about the latest news',
} as const satisfies Readonly<Record<string, string>>
