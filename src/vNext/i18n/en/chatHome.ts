export const EN_CHAT_HOME_TEXTS = {
  '刷新失败，正在展示上次的内容': 'Refresh failed; showing what was here last time',
  '连接中断，回答未完成': 'Connection interrupted — the answer is incomplete',
  '没有等到回答；重试不会重复扣费': 'No answer came. Retrying won’t charge you twice.',
  '该分组已不可用，已回到默认分组，请重新发送':
    'That model group is no longer available, so you’re back on the default one. Please send your message again.',
  已压缩上下文: 'Context compacted',
  已自动压缩上下文: 'Context auto-compacted',
  '已压缩上下文，正在重试': 'Context compacted, retrying…',
  '该消息还没同步完成，稍后再试': 'This message is still syncing. Try again in a moment.',
  '这条已经不能就地重试了，请重新发送一次':
    'This message can no longer be retried here. Please send it again.',
  消息内容不能为空: 'Message can’t be empty',
  已删除: 'Deleted',
  已复制会话: 'Conversation duplicated',
  '刷新失败，正在展示本地缓存': 'Refresh failed; showing the copy saved on this device',
  会话已删除: 'Conversation deleted',
  '正在压缩上下文，稍候再切换': 'Compacting context. Please wait before switching.',
  选择模型: 'Choose a model',
  '价格为平台公开价，按实际用量结算，费用以服务端账单为准':
    'Qichuan’s list prices. You pay for actual usage; your bill shows the final cost.',
  '「¥1 ≈ 写 7 万字」= 花 1 块钱，这个模型大约能写 7 万字的回答（约合半本《活着》）。「读」是它读你发过去的内容，包括这段对话之前聊过的话，所以聊得越久，每一轮读的越多、花得越多。实际按「token」这个计量单位结算，1 个汉字约等于 1～1.5 个 token，字数是估算，费用以账单为准。模型旁的小图标：💡 会深度思考、👁 能看图、🌐 能联网、🖼 能画图。「ID」开关：显示具体型号和精确牌价。':
    '“¥1 ≈ 70k chars written” means that ¥1 buys about 70,000 characters of answers from this model (roughly half a short novel). “Read” is what the model takes in: everything you send, including the conversation so far. The longer you chat, the more it reads and the more each turn costs. You’re actually billed by the token, and one Chinese character is about 1–1.5 tokens. Character counts are estimates; your bill shows the final cost. Icons next to a model: 💡 thinks deeply, 👁 sees images, 🌐 searches the web, 🖼 creates images. The ID switch shows model IDs and exact rates.',
  '¥1 ≈ 写 {out}': '¥1 ≈ {out} written',
  '读 {in}': '{in} read',
  '精确牌价 · {text}': 'Exact rate · {text}',
  显示具体型号与精确牌价: 'Show model IDs and exact rates',
  '价格与图标怎么看？': 'What do the prices and icons mean?',
  模型分组: 'Model groups',
  模型列表页签: 'Model list tabs',
  全部: 'All',
  收藏: 'Favorites',
  模型榜单: 'Model leaderboard',
  搜索模型: 'Search models',
  '没有匹配「{query}」的模型': 'No models match “{query}”',
  这个分组里暂时没有可选的对话模型: 'No chat models in this group right now',
  '切到「{name}」后，本次对话之后的每条消息都按公开价的 {mult} 计费。确认切换？':
    'With {name}, every new message in this conversation is billed at {mult} the list price. Switch?',
  确认切换: 'Confirm switch',
  '正在切换计费档位…': 'Switching billing tier…',
  '收藏里没有匹配「{query}」的模型': 'No favorites match “{query}”',
  '点行尾 ☆ 收藏常用模型，集中在这里快速切换': 'Tap ☆ next to a model to keep it here for quick switching',
  '按次计费 · {price}/张': 'Pay per use · {price}/image',
  '按次计费 · 未定价': 'Pay per use · Not priced',
  '输入 {price}（命中 {cached}）': 'Input {price} (cache hit {cached})',
  '输入 {price}': 'Input {price}',
  '生图 {price}/张': 'Image gen {price}/image',
  '每百万 tokens · {input} · 输出 {output}': 'Per 1M tokens · {input} · Output {output}',
  推理: 'Reasoning',
  视觉: 'Vision',
  联网: 'Web search',
  生图: 'Image gen',
  改图: 'Image edit',
  '收藏 {name}': 'Favorite {name}',
  '取消收藏 {name}': 'Unfavorite {name}',
  栖川: 'Qichuan',
  深度求索: 'DeepSeek',
  月之暗面: 'Moonshot AI',
  阿里云: 'Alibaba Cloud',
  智谱: 'Zhipu AI',
  字节: 'ByteDance',
  尊享: 'Premium',
  '按公开价计费，适合日常使用': 'Billed at list price; good for everyday use',
  '深入细腻，认真的问题交给它（消耗较快）':
    'Deep and nuanced, for serious questions (uses up your balance faster)',
  '一句话生成画面，按次计费': 'Turns a sentence into a picture; pay per use',
  '长文本、代码与综合任务': 'Long texts, code, and all-round tasks',
  多模态与超长上下文: 'Multimodal, with a very long context',
  通用推理与工具调用: 'General reasoning and tool use',
  正常: 'Normal',
  波动: 'Degraded',
  维护中: 'Under maintenance',
  已下线: 'Offline',
  发送到对话: 'Send to conversation',
  '图片会放进所选对话的输入框，配上你的修改要求一起发送':
    'The image goes into the chosen conversation’s message box. Add what you want changed, then send.',
  选择对话: 'Choose a conversation',
  新对话: 'New conversation',
  未命名对话: 'Untitled conversation',
  '还没有对话，选「新对话」即可开始': 'No conversations yet. Choose New conversation to start.',
  返回: 'Back',
  综合智能: 'Intelligence',
  编程: 'Coding',
  智能体: 'Agentic',
  价格: 'Price',
  速度: 'Speed',
  '行业数据快照 · {time}': 'Industry data snapshot · {time}',
  '每日更新 · {time}': 'Updated daily · {time}',
  排序指标: 'Sort by',
  搜模型或厂商: 'Search models or makers',
  只看开源: 'Open weights only',
  全部档位: 'All variants',
  模型排行榜: 'Model rankings',
  没有匹配的模型: 'No matching models',
  估: 'est.',
  'Artificial Analysis 标注为估算值': 'Marked as an estimate by Artificial Analysis',
  编程指数: 'Coding index',
  智能体指数: 'Agentic index',
  '输入价 /1M': 'Input /1M',
  '输出价 /1M': 'Output /1M',
  '混合价 /1M': 'Blended /1M',
  输出速度: 'Output speed',
  首答延迟: 'First answer latency',
  上下文: 'Context',
  发布: 'Released',
  推理模型: 'Reasoning model',
  是: 'Yes',
  否: 'No',
  权重: 'Weights',
  闭源: 'Closed',
  '显示全部 {n} 个模型': 'Show all {n} models',
  数据来源: 'Data sources',
  数据来源与延伸阅读: 'Sources and further reading',
  'BenchLM · SWE-bench Pro 真实软件工程榜':
    'BenchLM · SWE-bench Pro leaderboard (real-world software engineering)',
  新手引导: 'Getting started guide',
  使用引导: 'Getting started',
  跳过: 'Skip',
  推荐: 'Recommended',
  下一步: 'Next',
  '你好呀，我是栖川小助手！': "Hi there! I'm Qichuan's guide assistant.",
  '欢迎来到栖川 —— 在这一个 App 里用遍全球主流 AI：Claude、GPT、Gemini、Grok、DeepSeek、Kimi……三十多款，一份余额随便换着用。':
    'Welcome to Qichuan — the world’s leading AIs in one app: Claude, GPT, Gemini, Grok, DeepSeek, Kimi… More than thirty models on a single balance, so switch as you like.',
  '栖川这一个 App 里就能用遍全球主流 AI：Claude、GPT、Gemini、Grok、DeepSeek、Kimi……三十多款，一份余额随便换着用。这份上手教程是新做的，一分钟带你把玩法过一遍，随时可以跳过。':
    'Qichuan gives you the world’s leading AIs in one app: Claude, GPT, Gemini, Grok, DeepSeek, Kimi… More than thirty models on a single balance, so switch as you like. This guide is new: it shows you around in a minute, and you can skip it anytime.',
  回到我的对话: 'Back to my chats',
  '**余额与充值** — 在右上角头像 → 钱包': '**Balance and top-up** — under the top-right avatar → Wallet',
  '**在这里你可以：**': '**What you can do here:**',
  '**聊天问答** — 写作、翻译、编程、答疑，模型随点随换':
    '**Chat** — writing, translation, coding, Q&A, switching models anytime',
  '**AI 画画** — 文字生图、上传照片改图，还有灵感库照着玩':
    '**AI images** — create from text, edit your own photos, or start from the inspiration gallery',
  '**AI 视频** — 一句话生成带配音的短视频': '**AI video** — turn one sentence into a short video with sound',
  '**样品画廊** — 不知道玩什么？先看看别人的成品，一键照着做':
    '**Showcase** — not sure where to start? See what others made and remake it in one tap',
  '你以前用过这类 AI 工具吗？': 'Have you used AI tools like this before?',
  '我是新手，带我逛逛': 'I’m new, show me around',
  花一分钟认识栖川: 'Get to know Qichuan in a minute',
  '我很熟，直接开始': 'Yes, let’s get started',
  只看三句要点: 'Just three quick points',
  '先教最重要的一招：**换模型**': 'First, the most useful trick: **switching models**',
  '聊天输入框 **下方右侧** 有一枚写着模型名的小胶囊，点开就能换一位 AI 来回答：':
    'At the **bottom right** of the message box there’s a small button with the model’s name. Tap it to have another AI answer:',
  '· **Anthropic** — Claude 系，公认全球最强，写作编程都是顶级，程序员的心头好':
    '· **Anthropic** — Claude: widely seen as the world’s best, superb at writing and coding, and a favorite of programmers',
  '· **GPT** — OpenAI 出品，ChatGPT 就是它家，AI 的代名词，全能均衡':
    '· **GPT** — from OpenAI, the makers of ChatGPT: the name everyone knows, and a strong all-rounder',
  '· **Google** — Gemini 系，网友戏称「美国豆包」，亲切爱聊，看图和超长内容是真强':
    '· **Google** — Gemini: warm and chatty, and seriously good with images and very long content',
  '· **深度求索** — DeepSeek，「国产之光」，把 AI 价格打下来的那位，便宜大碗':
    '· **DeepSeek** — the pride of Chinese AI and the one that brought prices down: great value',
  '· **月之暗面** — Kimi，长文档总结起家，如今写网页前端一把好手':
    '· **Moonshot AI** — Kimi: made its name summarizing long documents, and now builds great web pages too',
  '· **智谱** — GLM 系，清华系学霸，中文扎实，认真的问题交给它':
    '· **Zhipu AI** — GLM: rooted in Tsinghua University, with excellent Chinese; bring it your serious questions',
  '拿不准就用默认的——随时能换，余额全通用。':
    'Not sure? Stick with the default. You can switch anytime, and your balance works with every model.',
  '画画和做视频的入口在这里：': 'Here’s where to create images and videos:',
  '**左上角** 的会话列表顶部，就有 **「图片」** 和 **「视频」** 两个入口。':
    'In the conversation list at the **top left**, you’ll find **Images** and **Video** right at the top.',
  '打开 **左上角** 的会话列表，底部就有 **「生成图片」** 和 **「生成视频」** 两个按钮。':
    'Open the conversation list at the **top left**, and you’ll find **Image generation** and **Video generation** at the bottom.',
  '「图片」和「视频」的入口在 **左侧导航** 里，随时可点。':
    'Images and Video are always there in the **left sidebar**.',
  '**画画 / 视频** — 入口在左侧导航里': '**Images / video** — in the left sidebar',
  '第一次玩，推荐先逛逛 **样品画廊**（就在生成视频页里）：每条样片都能一键拿来照着做。':
    'First time? Start with the **Showcase** on the Video generation page: you can remake any sample in one tap.',
  '最后一件事：': 'One last thing:',
  '新用户注册即送 **体验金**，已经到账。':
    'New users get a **trial credit**, and yours is already in your balance.',
  '余额和充值在 **右上角头像 → 钱包**；遇到问题去 **我的 → 反馈与建议** 找我们。':
    'Your balance and top-ups are under the **top-right avatar → Wallet**. If you run into a problem, find us under **Me → Feedback**.',
  '玩得开心！': 'Have fun!',
  开始第一次对话: 'Start my first chat',
  去逛样品画廊: 'Explore the Showcase',
  '好嘞，那只提三件事：': 'Great, then just three things:',
  '**换模型** — 聊天输入框下方右侧的模型胶囊，点一下就换':
    '**Switching models** — tap the model’s name at the bottom right of the message box',
  '**画画 / 视频** — 入口就在左上角的会话列表里':
    '**Images / video** — in the conversation list at the top left',
  '祝你玩得开心！': 'Have fun!',
  开始使用: 'Get started',
  界面示意: 'Illustration',
  '顺便认识三个新词，之后界面上会经常见到：': 'While we’re at it, here are three terms you’ll see a lot:',
  '**token** — AI 不按「字」读书：它先把文字切成自己认识的小块再读，每块叫一个 token。汉字不在它的常用块表里，常被拆成 1～2 块，所以字数和 token 数对不上。':
    '**Token** — AI doesn’t read letter by letter. It first cuts text into small pieces it knows, and each piece is a token. One Chinese character is often 1–2 tokens, so character and token counts don’t match.',
  '**上下文** — AI 的「短期记性」：每次答话前，它都把这条对话从头读一遍。聊得越长，它要读的也越多，回复会变慢。输入框旁的数字就是当前用量，点开能看明细。':
    '**Context** — the AI’s short-term memory. Before every answer it rereads the whole conversation, so the longer you chat, the more it has to read and the slower it replies. The number by the message box shows how much is in use; tap it for details.',
  '**思考程度** — AI 答题前「想多久」：想得久答得更细，也更慢。日常用「默认」就够。':
    '**Thinking effort** — how long the AI thinks before answering. Longer means more thorough, but slower. Default is fine for everyday use.',
  工作台搬家导览: 'Workbench tour',
  '老入口搬了新家：画画、做视频、角色、玄学，从会话列表底部搬到左上角——还是原来那四个，一个没少。':
    'Images, Video, Roleplay, and Mystic have moved from the bottom of the conversation list to the top left. Same four as before, nothing missing.',
  '搜索会话、收起侧栏，现在都在最上面。':
    'Conversation search and the button that collapses the sidebar are now at the very top.',
  '老入口搬了新家：画画、做视频、角色、玄学，从列表底部搬到了顶部——还是原来那四个，一个没少。':
    'Images, Video, Roleplay, and Mystic have moved from the bottom of the list to the top. Same four as before, nothing missing.',
  '新对话在这里，手感不变。想回原来的排布，随时去「我的 → 外观设置 → 界面排布」选「经典」。':
    'Start new conversations here, just like before. Prefer the old layout? Choose Classic in Me → Appearance → Layout anytime.',
  轻点继续: 'Tap to continue',
  知道了: 'Got it',
  跳过这部分: 'Skip this part',
  '余额和充值在这里查看，赠金以钱包实际到账为准':
    'See your balance and top up here. Your wallet shows the bonuses you’ve actually received.',
  '想换个 AI？点这枚胶囊': 'Want a different AI? Tap here.',
  '画画、做视频，入口在这里': 'Create images and videos here',
  '画画、做视频：点这里打开会话列表就能看到入口':
    'To create images and videos, open the conversation list here',
  '每款下面都标着单价，按实际用量结算，用多少扣多少':
    'Each model shows its price. You only pay for what you use.',
  '点行尾的 ☆ 收藏常用模型，集中到「收藏」页签快速切换':
    'Tap ☆ to add a model to the Favorites tab for quick switching',
  '点任意一款立刻换过去，这条对话接着聊；余额所有模型通用':
    'Tap any model to switch right away and keep the conversation going. Your balance works with all of them.',
  '注册送的体验金已计入这里的余额；不够用点「去充值」':
    'Your sign-up trial credit is included in this balance. Need more? Tap Top up.',
  '充值、兑换充值码、查账单，都在「钱包与充值」里':
    'Top up, redeem codes, and check your bills in Wallet & top-up',
  '忘了怎么玩？点这里可以随时重播新手教程': 'Forgot how something works? Open Getting started here anytime.',
  '不知道画什么？打开「找灵感」，选一条示例直接用':
    'Not sure what to create? Open Get inspired and pick an example.',
  '想画什么，用一句话写在这里就行': 'Describe the picture you want here. One sentence is enough.',
  '手机里的照片也能改：点「改一张照片」，再说改哪里':
    'You can edit your own photos too: tap Edit a photo, then say what to change',
  '第一次玩先看这排样片：点开一条，喜欢就一键照着做':
    'First time? Open one of these samples. If you like it, remake it in one tap.',
  '先挑一个模型：清晰度、有声无声、能拍几秒，都写在名字底下':
    'Pick a model first. Resolution, sound, and length are listed under its name.',
  '想让照片动起来？切到「图生视频」，传一张图当画面起点':
    'Want to bring a photo to life? Switch to Image to video and add it as the starting frame.',
  '想拍什么，一句话写在这里；不会写就点下面「试一试」的现成句子':
    'Describe your video here in one sentence. Stuck? Tap one of the ready-made ideas below.',
  '第一次建议选 4 秒试试水，满意再拍长的': 'Start with 4 seconds, then go longer once you like the result',
  '发抖音选 9:16 竖屏；拿不准就用「自动」': 'For Douyin, choose 9:16 portrait. Not sure? Leave it on Auto.',
  '想要配音和音效，就打开这个开关': 'Turn this on for voice and sound effects',
  '点这里开拍；通常几分钟出片，完成会通知你':
    'Tap here to start. It usually takes a few minutes, and we’ll notify you when it’s done.',
  '做片要 3–5 分钟，不用守着；做好的在「成片」，排队的在「任务」':
    'A video takes 3–5 minutes, so no need to wait around. Finished ones are in Videos, queued ones in Tasks.',
  '联网搜索：AI 的知识有截止日期，开「智能」它需要新消息时会自己上网查':
    'Web search: AI knowledge has a cutoff date. On Smart, it looks things up online when it needs something recent.',
  '思考程度＝AI 答题前想多久：想得久更聪明也更慢，平时「默认」就好':
    'Thinking effort is how long the AI thinks before answering. Longer is smarter but slower; Default is fine for everyday use.',
  '这个数字是本条对话已用的 token（AI 的记性占用）：聊得越久越大，点开能看明细':
    'This is how many tokens this conversation has used (the AI’s memory). It grows as you chat; tap it for details.',
  '还记得吗：token 是 AI 读写文字的小块，一个汉字常合 1～2 块；这里显示本条对话已经用了多少':
    'Remember tokens? They’re the small pieces AI reads and writes text in; one Chinese character is often 1–2 tokens. This shows how many this conversation has used.',
  'AI 每次答话都把这条对话从头读一遍——聊太长会变慢，点开这里可以「压缩上下文」':
    'The AI rereads the whole conversation before every answer, so long chats get slower. Tap here to compact the context.',
  '提醒一下：「思考程度」调 AI 想多久，想久更聪明也更慢；不确定就放「默认」':
    'Quick reminder: Thinking effort sets how long the AI thinks. Longer is smarter but slower; if in doubt, leave it on Default.',
  '问最新消息前看一眼这里：「智能」联网开着，AI 需要时会自己上网查':
    'Asking about something recent? Check here first: with web search on Smart, the AI looks it up online when needed.',
  不再出现: 'Never show again',
  新手引导气泡: 'Beginner tips & tours',
  开启中: 'On',
  'ch.openWeights': 'Open weights',
} as const satisfies Readonly<Record<string, string>>
