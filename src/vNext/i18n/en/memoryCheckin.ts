export const EN_MEMORY_CHECKIN_TEXTS = {
  记忆: 'Memory',
  让栖川记住我: 'Let Qichuan remember me',
  '栖川会把你说过的稳定信息记在这里：称呼、职业、常用语言、偏好。以后每次聊天先看一眼再回答，你随时能改能删。':
    'Qichuan keeps lasting facts you’ve shared here: what to call you, your job, the language you use, and your preferences. It checks them before answering in every chat. You can edit or delete them anytime.',
  '栖川会把你说过的稳定信息（称呼、职业、常用语言、偏好）记在这里，以后聊天先看一眼再回答。你随时能改能删。':
    'Qichuan keeps lasting facts you’ve shared here (what to call you, your job, the language you use, and your preferences) and checks them before answering. You can edit or delete them anytime.',
  开关: 'Settings',
  自动整理: 'Auto-collect',
  '聊到一定长度时，栖川自己提炼值得记的信息；每天有次数上限':
    'When a chat gets long enough, Qichuan picks out what’s worth remembering. A daily limit applies.',
  '关了就不带入记忆，也不再自动整理；已记的条目保留':
    'When off, chats don’t use your memory and nothing new is auto-collected. Saved items are kept.',
  '已关闭自动整理，只记你手动说「记住」的':
    'Auto-collect is off. Only what you ask Qichuan to remember is saved.',
  '已关闭：聊天不再带入记忆，也不再自动整理':
    'Memory is off. Chats no longer use it, and nothing is auto-collected.',
  已开启自动整理: 'Auto-collect is on',
  '已开启：以后聊天会先看一眼记忆': 'Memory is on. Qichuan will check it before answering.',
  记忆条目: 'Memory items',
  手动记下: 'Saved by you',
  编辑记忆: 'Edit memory',
  '删除这条记忆？': 'Delete this memory?',
  '「{text}」删除后，之后的聊天不再带入它': 'Future chats will no longer use “{text}”.',
  '全部条目删除后不能恢复；开关设置保留':
    'All items will be permanently deleted. Your memory settings are kept.',
  '清空全部记忆？': 'Clear all memories?',
  '已清空 {n} 条': '{n} cleared',
  '已记 {n}/{max} 条': '{n}/{max} saved',
  当前版本还没有记忆功能: 'Memory isn’t available in this version',
  '还没有记忆。聊天时长按一条消息选「记住这个」，或者等栖川聊到一定长度自动整理。':
    'No memories yet. Press and hold a message in a chat and choose Remember this, or let Qichuan collect them as your chats get longer.',
  '青少年模式已开启，本设备不使用或整理记忆；关闭此模式后才能重新开启记忆。':
    'Teen mode is on, so this device doesn’t use or collect memories. To turn memory back on, turn off Teen mode first.',
  青少年模式下不能开启记忆: 'Memory can’t be turned on in Teen mode',
  '已记下 {n} 条关于你的信息，可在「我的 · 记忆」里查看或删除':
    'Saved {n} item(s) about you. View or delete them in Me → Memory.',
  '已记住，在「我的 · 记忆」里能改': 'Saved to memory. You can edit it in Me → Memory.',
  恢复记忆: 'Use memory again',
  本会话不用记忆: 'No memory in this chat',
  '正在起草…': 'Drafting…',
  要记住的一句话: 'What to remember',
  '记下的是关于你的稳定信息，以后每次聊天栖川都会先看一眼':
    'Save lasting facts about you here. Qichuan checks them before answering in every chat.',
  记住: 'Remember',
  记住这个: 'Remember this',
  '例如：叫我阿云，做跨境电商': 'e.g. Call me Yun; I work in cross-border e-commerce',
  这段对话不再带入你的记忆: 'This chat no longer uses your memory',
  这段对话已恢复带入记忆: 'This chat uses your memory again',
  每日签到: 'Daily check-in',
  签到: 'Check in',
  签到暂未开放: 'Check-in isn’t available right now',
  当前版本还没有签到: 'Daily check-in isn’t available in this version',
  '每天来一次，第 7 天按 {x} 倍领取；到账额度可在钱包查看':
    'Check in daily. Day 7 grants {x}×; see credited amounts in your wallet.',
  '每天来一次，签到规则与到账额度以服务端为准':
    'Check in daily. Rules and credited amounts are set by the server.',
  '今天已签 · 连续 {n} 天': 'Checked in today · {n}-day streak',
  今天已签到: 'Checked in today',
  今天已经签过了: 'You’ve already checked in today',
  '今天签到就是连续第 {n} 天': 'Check in today for day {n} of your streak',
  今天还没签到: 'Not checked in today',
  '今天送了你约 {wan}': 'Today you got about {wan}',
  '今天送你约 {wan}': 'Today you’ll get about {wan}',
  '今日名额已满，明天再来': 'Today’s gifts are all taken. Come back tomorrow.',
  今日赠送已到账: 'Today’s gift has been credited',
  今日赠送待领取: 'Today’s gift is waiting for you',
  '每日签到：今天已签': 'Daily check-in: done today',
  '每日签到：今天还没签': 'Daily check-in: not done today',
  '连续第 7 天送 {x} 倍，然后从头再来': 'Day 7 in a row pays {x}×, then the count restarts',
  签到策略: 'Check-in policy',
  今日与本月: 'Today & this month',
  '今日已签：{n} 人': 'Checked in today: {n}',
  开放签到: 'Open check-in',
  '关掉后用户端角标消失，点签到提示「暂未开放」':
    'When off, users no longer see the badge, and check-in says it isn’t available right now',
  '每日赠送（元）': 'Daily gift (¥)',
  '第 7 天倍数': 'Day-7 multiplier',
  '连续第 7 天按倍数发，之后从 1 重数；1–10':
    'Day 7 in a row pays the daily gift times this, then the count restarts at 1; 1–10',
  '月预算（元，0=不限）': 'Monthly budget (¥, 0 = unlimited)',
  '本月发满即停，审计留痕': 'Stops for the month once spent; recorded in the audit log',
  '本月已发：{y} 元': 'Paid this month: ¥{y}',
  '同 IP 每日份数（0=不限）': 'Per-IP daily quota (0 = unlimited)',
  '校园/公司同一出口：超出的人当天领不到':
    'Schools and offices may share one IP; anyone over the quota gets no gift that day',
  '老板 09-07 定 0.05；上限 5': 'Set to 0.05 on 09-07; max 5',
} as const satisfies Readonly<Record<string, string>>
