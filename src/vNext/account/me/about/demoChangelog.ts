import type { ChangelogEntry } from './changelog'

/** What the demo shows in place of the published release notes. */
export const DEMO_CHANGELOG: readonly ChangelogEntry[] = [
  {
    version: '1.0.6',
    date: '2026-07-15',
    highlights: ['聊天秒开：打开立即显示上次内容，后台自动同步', '新增「版本更新记录」页'],
  },
  {
    version: '1.0.5',
    date: '2026-07-15',
    highlights: ['开屏品牌动画', '登录可记住账号', '安卓返回手势逐级返回', '专属邀请码'],
  },
]
