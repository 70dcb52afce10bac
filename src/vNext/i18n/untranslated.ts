interface Untranslated {
  readonly reason: string
  readonly texts?: readonly string[]
  /** Files whose Chinese is data, not interface. */
  readonly files?: readonly string[]
}

/** Chinese that stays Chinese in the English interface, each group with its reason. */
export const UNTRANSLATED: readonly Untranslated[] = [
  { reason: 'languages are named in their own language', texts: ['中文'] },
  { reason: 'numbers of a document that was attached', files: ['chat/attachments/wordNumbers.ts'] },
  {
    reason: 'how a workbook that was attached writes its dates',
    texts: ['yyyy年m月d日', 'h时mm分', 'h时mm分ss秒', 'yyyy年m月', 'm月d日'],
  },
  { reason: 'needed before any dictionary has loaded', texts: ['预览', '网页预览'] },
  {
    reason: 'the log is read by developers',
    texts: [
      '回前台',
      '启动/页面失败：用户点了重新载入',
      '页面渲染：旧版本残留',
      '更新检查超时',
      '收到未签名的过渡清单（仅允许 code < ',
      '收到仅含 v1 签名的过渡清单（code ',
      '版本清单格式不正确',
      '更新校验失败，已忽略（可能被篡改）',
      '更新清单缺少 APK SHA-256，已拒绝',
      '此版本更新清单缺少新版签名，已拒绝',
      '更新清单缺少新版签名，已拒绝',
      '未签名清单只允许官网 HTTPS 下载，且不能要求强制最低版本',
      'latest.json 的 ios 块格式不正确，已忽略',
      '：',
      '（',
      '）',
      '启动',
      '[线路] ',
      '不通',
      ' ｜ ',
      '探测(',
      '：全部不通，保持 ',
      '：当前线路不通',
      '：快 ',
      '：保持 ',
      '网络失败',
      '崩溃恢复第 ',
      ' 次（',
      '自动恢复已达上限，改为显示错误界面（',
      '退出状态暂不能写入安全存储；旧墓碑将继续阻止恢复',
      '安全会话与退出墓碑均不可用',
      '安全会话不可用，已要求重新登录',
      '旧原生退出墓碑暂未清除',
      '浏览器',
      '启动 v',
      '分包预载失败：',
      '全局：分包预载失败（旧版本残留）',
      '全局：未接住的分包加载失败（旧版本残留）',
    ],
  },
  {
    reason: 'only a mistake in the code shows it',
    texts: ['useApi 必须在 VNextRoot 内使用', 'useSession 必须在 VNextRoot 内使用'],
  },
  {
    reason: 'shown when the texts themselves may be missing',
    texts: [
      '根兜底：用户按系统返回',
      '正在为你恢复，马上就好…',
      '😥 界面出错了',
      '错误已自动记录。点下方按钮回到应用，然后到「我的 → 反馈与建议」勾选附带诊断日志，把问题发给开发者。',
      '页面出了点问题，请刷新重试',
      '根兜底：用户点了返回应用',
      '返回应用',
    ],
  },
  {
    reason: 'names that the backend keeps',
    texts: ['内测用户 07', '栖川 App', 'Web · 浏览器'],
  },
  {
    reason: 'sent to the image model, which reads Chinese',
    texts: [
      '参考图中红色半透明高亮标记的是要修改的区域：只修改红色区域内的内容，红色区域外的一切保持原样，成图中不得残留任何红色标记痕迹。要做的修改：',
      '按参考图生成',
    ],
  },
  {
    reason: 'the first words of a script, which the house writes in Chinese',
    texts: ['*你翻开了《', '》*\n准备好了就说「开始」。'],
  },
  { reason: 'names a file', texts: ['栖川-v', '栖川邀请码-'] },
  { reason: 'brackets around names, the same in both languages', texts: ['「', '」'] },
  { reason: 'tags, as authors write them', files: ['roleplay/hall/shelfCategories.ts'] },
  { reason: 'release notes, as they are published', files: ['account/me/about/demoChangelog.ts'] },
  {
    reason: 'artwork: the names and seals on drawn covers',
    files: [
      'roleplay/tavern/genres.ts',
      'roleplay/tavern/coverDesign.ts',
      'roleplay/tavern/chineseNumeral.ts',
    ],
  },
  {
    reason: 'written into documents for the model to read',
    texts: ['\n…（内容过长，已截断）', '【第 ', ' 页】\n', '\u3000'],
  },
  {
    reason: 'emblems, and words of records that the backend writes',
    texts: ['时间地点', '日柱', '命', '緣', '，'],
  },
  { reason: 'a fixed mark on generated portraits', texts: ['内容由 AI 生成'] },
  {
    reason: 'the user reads a text made from the kind of failure',
    texts: [
      '麦克风权限被拒绝',
      '录音失败',
      '录音读取失败',
      '当前浏览器不支持录音',
      '录音已取消',
      '没有录到声音',
    ],
  },
  {
    reason: 'what the backend writes for pictures, and names of files and records made from answers',
    texts: ['[图片]', '栖川改图-', '聊天改图'],
  },
  { reason: 'an example of a placeholder in a template', texts: ['{{字数}}'] },
  { reason: 'what people have written, in the examples of components', texts: ['林舟', '小林'] },
  { reason: 'puts an address behind its words in a cell', texts: ['$1（$2）'] },
  {
    reason: 'the log is read by developers',
    texts: ['正文渲染管线加载失败，已降级纯文本：', '聊天正文：旧版本残留'],
  },
  { reason: 'ranges of characters', files: ['chat/markdown/tidyAnswer.ts'] },
  {
    reason: 'the edges of columns are named in Chinese for all staff',
    texts: ['调整「', '」列宽', '拖动调整列宽 · 双击恢复默认'],
  },
]
