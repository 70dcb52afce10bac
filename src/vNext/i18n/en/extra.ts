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
  '别重新生成，会再扣一次钱。用电脑打开网页版 {host}（同一账号）下载即可；作品图若有「同步」按钮，先点一下。':
    'Don’t generate it again, that would be charged again. Open {host} on a computer with the same account and download it there; if the work has a “Sync” button, tap that first.',
  '中文地道，状态板写得细，最省钱的默认档': 'Natural Chinese, detailed status boards; the cheapest default',
  '反应最快、最便宜；文笔一般，适合快节奏文游':
    'Fastest and cheapest; plain prose, good for fast-paced games',
  '长剧情主持稳，逻辑强，剧本类首选': 'Steady in long plots, strong logic; first choice for stories',
  '文笔最好，最像真人对话，价格偏高': 'Best prose, most lifelike dialogue; on the pricey side',
  '中文对白自然，人设不容易崩': 'Natural Chinese dialogue, stays in character',
  '长篇慢炖，剧情连贯，文风讲究': 'Slow-burning long stories, coherent and polished',
  '顶配：记性最稳，笔力最足，最贵': 'Top of the line: best memory and prose, highest price',
  一句话说明: 'Short description',
  图片消息: 'Picture message',
  '复制失败，请长按选择': 'Copying failed. Press and hold to select the text.',
  点击放大图表: 'Click to enlarge the chart',
  放大查看图表: 'Enlarged chart',
  '示意图绘制中…': 'Drawing the picture…',
  '图表绘制中…': 'Drawing the chart…',
  脚注: 'Footnotes',
  回到正文: 'Back to the text',
  清空: 'Clear',
} as const satisfies Readonly<Record<string, string>>
