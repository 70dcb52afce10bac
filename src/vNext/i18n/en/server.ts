/** What the backend writes, and no source names: the page translates it when it is shown. */
export const EN_SERVER_TEXTS = {
  // What groups and models say of themselves.
  '高峰时段优先响应，价格为公开价 ×2': 'Priority at peak times, at ×2 the list price',
  早鸟内测: 'Early-bird beta',
  '首批内测优惠（活动已结束）': 'Discount for the first beta users (ended)',
  '性价比高，日常聊天首选': 'Great value; first choice for everyday chats',
  '出片最快，适合先试镜头': 'Fastest results; good for trying out a shot',
  '动作自然，日常短片够用': 'Natural movement; all you need for everyday clips',
  '让一张图动起来，全高清': 'Brings a picture to life in full HD',
  '细节更足，自带环境声': 'More detail, with ambient sound',
  '最高画质，可用参考图定下画面': 'Best quality; a reference image can set the scene',
  为短片和角色念台词: 'Reads lines aloud for clips and characters',

  // What becomes of an account that is deleted.
  '申请需验证当前密码，由管理员领取并安排处理日期。完成后账号不可恢复，请保存回执。演示模式仅模拟处理进度。':
    'Requests are verified with the current password; an admin then takes them on and schedules a date. Erasure can’t be undone, so save the receipt. The demo only simulates the progress.',
  '账号身份、登录会话、API 密钥': 'Account details, sign-in sessions, and API keys',
  '个人会话、附件、记忆、作品与反馈内容':
    'Conversations, attachments, memories, images, videos, and feedback',
  去标识化财务记录及必要操作审计: 'De-identified financial records and essential audit entries',
  注销处理进度和回执: 'Erasure progress and receipts',
  '备份副本按保留周期到期清除；恢复时须重新应用注销记录':
    'Backup copies, until their retention period ends; if a backup is ever restored, the erasure is applied again',

  // The house's own scenes and commands.
  翻译: 'Translate',
  '中外互译，保留原意和语气': 'To and from Chinese, tone kept',
  润色: 'Polish',
  '改通顺、改简洁，不改意思': 'Smoother and shorter, same meaning',
  总结要点: 'Summarize',
  '长文变要点，先结论后细节': 'Long texts as key points, conclusion first',
  写文案: 'Copywriting',
  '标题、海报、朋友圈、小红书': 'Headlines, posters, and social posts',
  改简历: 'Resume help',
  '突出成果，量化经历': 'Puts results first, with numbers',
  作文批改: 'Essay feedback',
  '打分、点评、给升格示范': 'A score, comments, and a better version',
  英语陪练: 'English practice',
  '用英语聊天，随手纠错': 'Chat in English and get corrected as you go',
  合同看点: 'Contract check',
  '逐条找风险，说人话': 'Clause by clause, in plain words',
  会议纪要: 'Meeting minutes',
  速记或转写稿变成纪要: 'From rough notes or a transcript',
  周报: 'Weekly report',
  零散工作整理成周报: 'From the bits and pieces of your week',
  邮件: 'Email',
  '中英文邮件，语气得体': 'In Chinese or English, in the right tone',
  旅行规划: 'Travel planning',
  '按天排行程，含交通与预算': 'Day by day, with transport and budget',
  菜谱: 'Recipes',
  有什么食材就做什么菜: 'Dishes from whatever you have',
  健身计划: 'Workout plan',
  按目标和条件排一周训练: 'A week of training for your goal',
  面试模拟: 'Mock interview',
  '一问一答，最后给评价': 'Question by question, with feedback at the end',
  解释代码: 'Explain code',
  讲清这段代码做什么: 'What a piece of code does',
  翻译成英文: 'Translate into English',
  翻译成中文: 'Translate into Chinese',
  只输出译文: 'The translation only',
  '把下面这段话翻译成英文，只输出译文：':
    'Translate the text below into English. Reply with the translation only:',
  '把下面这段话翻译成中文，只输出译文：':
    'Translate the text below into Chinese. Reply with the translation only:',
  一句结论加要点: 'One conclusion and the key points',
  '把下面的内容总结成要点，先一句话结论，再列 3～7 条：':
    'Summarize the text below: first the conclusion in one sentence, then 3 to 7 key points:',
  通顺简洁不改意思: 'Smooth and concise, same meaning',
  '润色下面这段话，改通顺、去冗余，保留原意和语气，只输出改后的全文：':
    'Polish the text below. Make it smoother and shorter, keep its meaning and tone, and reply with the new text only:',
  扩写: 'Expand',
  补细节和例子: 'Adds details and examples',
  '把下面这段话扩写到约 {{字数}} 字，补充细节和例子，不改变原意：':
    'Expand the text below to about {{Number of words}} words. Add details and examples without changing the meaning:',
  缩写: 'Shorten',
  压缩到指定字数: 'To the length you choose',
  '把下面这段话压缩到约 {{字数}} 字，保留要点：':
    'Shorten the text below to about {{Number of words}} words and keep the key points:',
  改成正式语气: 'Make it formal',
  适合工作场合: 'For work',
  '把下面这段话改成正式、书面的语气，适合工作场合：':
    'Rewrite the text below in a formal tone that suits the workplace:',
  改成口语: 'Make it casual',
  像和朋友说话: 'Like talking to a friend',
  '把下面这段话改成轻松的口语，像和朋友说话：': 'Rewrite the text below casually, like talking to a friend:',
  解释这段代码: 'Explain this code',
  逐段讲并指出问题: 'Part by part, with possible problems',
  '解释下面这段代码做了什么，逐段讲，指出可能的问题：':
    'Explain what the code below does, part by part, and point out possible problems:',
  整理成表格: 'Turn into a table',
  信息不遗漏: 'Nothing left out',
  '把下面的内容整理成 Markdown 表格，列名自己定，信息不要遗漏：':
    'Turn the text below into a Markdown table. Choose the column names yourself and leave nothing out:',
  提取待办: 'Find the to-dos',
  谁做什么什么时候: 'Who does what by when',
  '从下面的内容里提取待办事项，每条写清做什么、谁负责、什么时候（没有就标待定）：':
    'List the to-dos in the text below: what to do, who does it, and by when (or “TBD”):',
  续写: 'Continue writing',
  保持风格和人称: 'Same style and point of view',
  '接着下面这段文字续写约 {{字数}} 字，保持同样的风格和人称：':
    'Continue the text below for about {{Number of words}} words, in the same style and point of view:',

  // What an empty chat suggests.
  '周末两天，带爸妈去哪里走走': 'A weekend trip with my parents',
  用买菜的例子讲明白复利: 'Explain compound interest with groceries',
  陪我练十分钟英语口语: 'Practice spoken English for ten minutes',
  '冰箱里有番茄、鸡蛋和豆腐，今晚做什么': 'Tomatoes, eggs, and tofu: what’s for dinner?',
  讲一个三分钟的睡前故事: 'Tell me a three-minute bedtime story',
  写一封请假两天的邮件: 'Write an email asking for two days off',
  给新开的咖啡馆想十个名字: 'Ten names for a new café',
  写一段好友婚礼上的祝词: 'Write a toast for a friend’s wedding',
  生成一张水墨山水壁纸: 'Create an ink-wash landscape wallpaper',
  '手机壁纸，竖幅水墨山水。近处一叶小舟泊在浅滩，中景云雾缠着松林，远山只剩淡淡几笔；大面积留白，宣纸纹理，青灰与赭石两色，右下角一枚小小的朱红印章，画面里没有文字':
    'Phone wallpaper, upright ink-wash landscape. A small boat moored in the shallows, mist winding through pines behind it, distant mountains in a few pale strokes; plenty of empty space, rice-paper texture, blue-gray and ochre only, a tiny vermilion seal at the bottom right, no text in the picture',
  画一只开书店的狐狸: 'Draw a fox who runs a bookshop',
  '童书插画：一只戴圆眼镜的狐狸站在旧书店柜台后，正用尾巴给书掸灰。木书架顶到天花板，窗外下着雪，台灯的暖光落在翻开的地图册上；水彩加彩铅，笔触柔和，视线与狐狸齐平':
    'Children’s book illustration: a fox with round glasses behind the counter of an old bookshop, dusting books with its tail. Wooden shelves up to the ceiling, snow outside the window, warm lamplight on an open atlas; watercolor and colored pencil, soft strokes, seen at the fox’s eye level',
  拍一段海边日出: 'Film a sunrise by the sea',
  '海边日出，固定机位慢慢推近。浪花漫过黑色礁石又退下去，天色从青灰转成橘红，太阳在第四秒露出海平线，一只海鸥横穿画面；电影质感，浅景深，真实的海浪节奏':
    'Sunrise by the sea, the camera slowly pushing in. Waves wash over black rocks and draw back, the sky turns from blue-gray to orange, the sun clears the horizon at the fourth second, and a seagull crosses the frame; cinematic, shallow depth of field, natural rhythm of the waves',
  拍一段咖啡拉花的特写: 'Film a close-up of latte art',
  '咖啡拉花特写，俯拍。奶泡从银色拉花缸细细注入深色咖啡，手腕轻轻摆动，叶子的纹路一层层展开，最后一提收成叶尖；晨光从左侧窗户照进来，木桌面，热气缓缓上升，镜头稳定':
    'Latte art close-up from above. Milk foam pours in a thin stream from a silver pitcher into dark coffee, the wrist sways gently, a leaf unfolds layer by layer and ends in a fine tip; morning light from a window on the left, wooden table, slowly rising steam, steady camera',

  // The halls of the Mystic Hall.
  '把问题交给牌，一次只问一件事': 'Put your question to the cards, one at a time',
  '生辰入盘，看看五行怎么分布': 'Your birth chart, and how the Five Elements lie in it',
  '两个人，一张盘，看看彼此合在哪里': 'Two people, one chart: see where you match',

  // What a text can be refused or marked for.
  未成年人保护: 'Protecting minors',
  色情露骨: 'Sexual content',
  涉政: 'Politics',
  恐暴极端: 'Terror & extremism',
  伪造: 'Forgery',
  毒品: 'Drugs',
  血腥自残: 'Gore & self-harm',
  赌博黑灰产: 'Gambling & crime',
  深伪: 'Deepfakes',

  // What a ledger entry was for.
  '批次作废回收（系统）': 'Batch voided, credit taken back (system)',
  邀请好友注册赠金: 'Bonus for inviting a friend',
  '{model} 对话结算': '{model} conversation settlement',
  '文生图 ×{n}': 'Image generation ×{n}',
  '生成视频 {n} 秒': 'Video generation, {n}s',
  '生成视频 {n} 秒 · 预扣冻结': 'Video generation, {n}s · Reserved',
  '生成视频 {n} 秒 · 失败退还': 'Video generation, {n}s · Failed, refunded',
  '分镜扩写 {n} 镜': 'Storyboard, {n} shots',
  '配音 {n} 字 · 预扣冻结': 'Dubbing, {n} chars · Reserved',
  '合成配音 {n} 字': 'Dubbing, {n} chars',

  // What friends are told with an invite code.
  '现在用邀请码注册即送 {bonus} 元体验金（活动限量，送完即止）。':
    'Sign up with an invite code now and get a ¥{bonus} trial credit (limited offer, while it lasts).',
  '邀请码：{code}（注册时填写）': 'Invite code: {code} (enter it when you sign up)',
  '新手引导直达（邀请码已带上）：{link}': 'Get started here, with the code filled in: {link}',

  // Why a request was refused, or broke off.
  当前密码不正确: 'That isn’t your current password',
  '验证码不正确（演示环境万能码 {code}）': 'Incorrect verification code (demo master code {code})',
  邀请码无效或已被使用: 'This invite code is invalid or already used',
  充值码无效或已被使用: 'This redeem code is invalid or already used',
  该充值码已被使用: 'This redeem code has already been used',
  请先移除管理权限: 'Give up your admin role first',
  已有待处理的注销申请: 'You already have an open erasure request',
  申请已经开始执行: 'Erasure has already started',
  注销回执不存在: 'No receipt matches this request ID and key',
  此申请已有负责人: 'Someone is already handling this request',
  请先领取申请: 'Assign the request to yourself first',
  当前申请不可领取: 'This request can’t be assigned now',
  当前申请不能执行: 'This request can’t be carried out now',
  充值档位不存在或已下架: 'This top-up option is no longer available',
  充值订单不存在: 'Order not found',
  订单不存在: 'Order not found',
  该订单不在待支付状态: 'This order isn’t awaiting payment',
  '可用余额不足，请先充值': 'Insufficient balance. Top up first.',
  '可用余额不足，请先充值后再发送': 'Insufficient balance. Top up before you send.',
  '可用余额不足，请先充值后再生成': 'Insufficient balance. Top up before you generate.',
  '可用余额不足，无法压缩上下文': 'Insufficient balance to compact the context',
  余额不足以支付本次配音: 'Insufficient balance for this dubbing',
  余额不足以支付本次语音: 'Insufficient balance for this voice',
  模型服务暂时不可用: 'The model is temporarily unavailable',
  '模型处理这次请求超时了——对话内容较多时更容易发生':
    'The model took too long. This happens more easily in long conversations.',
  '上游绘图服务暂时不可用，请稍后重试':
    'The image service is temporarily unavailable, please try again later',
  '上游视频服务暂时不可用，请稍后重试':
    'The video service is temporarily unavailable, please try again later',
  '上游视频服务生成失败，本次未扣费；请稍后重试或调整描述':
    'The video service failed, and you were not charged. Try again later or change the description.',
  '无法读取该链接，请稍后再试': 'Couldn’t read this link, please try again later',
  链接格式不正确: 'This isn’t a valid link',
  '已有正在进行的文档任务，请等它完成后再发起':
    'A document task is already running. Please wait for it to finish.',
  '描述包含不适宜生成的内容，请调整后再试（本次未扣费）':
    'The description contains content that can’t be generated. Change it and try again (you were not charged).',
  '故事包含不适宜生成的内容，请调整后再试（本次未扣费）':
    'The story contains content that can’t be generated. Change it and try again (you were not charged).',
  '内容未通过机审：第 {n} 字起「{word}」（演示）。请修改对应位置后重试':
    'Auto-review found “{word}” at character {n} (demo). Change it and try again.',
  '参考图不存在或已过期，请重新选择图片': 'The reference image has expired. Please choose one again.',
  图片不存在或已过期: 'This image has expired',
  任务不存在或已被清理: 'This task no longer exists',
  场景不存在或已下架: 'This scene is no longer available',
  模型当前不可用: 'This model is unavailable right now',
  '该提问已被另一端修改，请刷新后重试': 'This question was changed on another device. Refresh and try again.',
  '剧情还太短，先聊一会儿再整理记忆': 'The story is still too short. Chat a little more first.',
  '已有申请在复核中，请等结果': 'A request is already in review. Please wait for the result.',
  '最多记 {n} 条，请先删掉不用的': 'Memory holds up to {n} items. Delete some first.',
  '最多保存 {n} 个自建场景与指令，请先删掉不用的':
    'You can keep up to {n} scenes and commands of your own. Delete some first.',
  会话不存在: 'Conversation not found',
  消息不存在: 'Message not found',
  图片不存在: 'Image not found',
  内容不存在: 'Content not found',
  用户不存在: 'User not found',
  分组不存在: 'This group is no longer available',
  分组不存在或已停用: 'This group is no longer available',
  '所选模型不在该分组内，请先切换模型或分组':
    'The model isn’t in this group. Change the model or the group first.',
  '该订单没有可用的支付链接，请重新下单': 'This order can’t be paid any more. Please place a new one.',
  '请先禁用这把 Key 再删除': 'Disable this key before you delete it',
  '活跃 Key 总数上限 {max} 把：当前已有 {n} 把，本次最多还能再建 {left} 把':
    'You can have up to {max} active keys. You have {n}, so you can create {left} more.',
  该模型不在酒馆可用名单内: 'This model isn’t available in the tavern',
  '该提问已完成，请刷新对话': 'This question has been answered already. Refresh the conversation.',
  '该提问正在重试，请等待本次结果': 'This question is being retried. Wait for the answer.',
  '预设已在其他地方更新，请核对后重试': 'This was changed elsewhere. Check it and try again.',
  '上下文消息不足，无需压缩': 'This conversation is still too short to compact',
  '该模型不支持文生图，请换一个已开通生图的模型': 'This model can’t create images. Choose another one.',
  '该模型不支持生成视频，请换一个已开通视频能力的模型': 'This model can’t create videos. Choose another one.',
  '该模型不支持文字对话，请换一个聊天模型来生成分镜':
    'This model can’t write storyboards. Choose a chat model.',
  '第 {n} 镜还没生成完成，请等它完成后再合成': 'Shot {n} isn’t finished yet. Wait for it, then try again.',

  // Why the console could not save something.
  当前账号无权访问管理后台: 'This account can’t use the admin console',
  默认模型不可用: 'The default model isn’t available',
  默认模型不支持文字聊天: 'The default model can’t chat',
  '该模型 ID 已被其他模型占用': 'Another model already uses this ID',
  '别名「{alias}」与现有模型 ID 撞名（解析时精确 ID 优先，该别名永远不会生效），请换一个名字':
    '“{alias}” is the ID of a model, which always comes first, so this alias would never work. Choose another name.',
  '别名「{alias}」已被占用（当前指向 {model}），先删除旧别名再重建':
    'The alias “{alias}” already belongs to {model}. Delete it there first.',
  '该分组已停用，恢复后才能编辑': 'This group is disabled. Restore it before you edit it.',
  '默认分组不能停用，请先把默认切给其他分组':
    'The default group can’t be disabled. Make another one the default first.',
  '默认分组必须可见，请先打开该分组的可见性': 'The default group must be visible. Show this group first.',
  '分组仍被 {users} 个用户、{invites} 枚邀请码绑定为权限，请先解除绑定':
    'This group is still assigned (users: {users}, invite codes: {invites}). Remove it from them first.',
  '该模型未定价，不在该页货架上': 'This model has no price, so that page doesn’t offer it',
  '酒馆首选模型必须在酒馆模型名单内；名单在「酒馆」页维护':
    'The tavern’s default model must be on its whitelist, which you manage on the “Roleplay” page',
  '样品还没有成片，先上传成片再上架': 'This sample has no video yet. Upload one before you publish it.',
  '请在「账号与安全」里修改自己的密码': 'Change your own password in Account & security',
  '该用户余额刚发生变化，请刷新后重新调整':
    'This user’s balance has just changed. Refresh, then adjust it again.',
  '该用户不存在（可能已被删除），请回用户列表重新进入':
    'This user no longer exists. Go back to the list of users.',
  '用户自建角色卡仅限本人使用，不能上架':
    'Cards that users made are for themselves alone and can’t be published',
  金额超出可配置范围: 'This amount is out of range',
  '该用户已另有一枚生效中的个人邀请码，这枚不能再启用':
    'This user already has another active personal invite code, so this one can’t be restored',
  '订单状态为 {status}，不可入账': 'This order is “{status}” and can’t be credited',

  // Why a price is not saved unasked.
  '{name} ¥{price}/千字 低于登记成本 ¥{cost}/千字——每卖一千字亏 ¥{loss}':
    '{name} ¥{price}/1k chars is below the recorded cost of ¥{cost}/1k chars: you lose ¥{loss} on each',
  '{name} ¥{price}/{unit} 低于登记成本 ¥{cost}/{per}——每卖一{one}亏 ¥{loss}':
    '{name} ¥{price}/{unit} is below the recorded cost of ¥{cost}/{per}: you lose ¥{loss} on each {one}',
  '{name} ¥{price}/{unit} 低于保护价 ¥{floor}/{per}（成本 ¥{cost} × {markup}）':
    '{name} ¥{price}/{unit} is below the floor price of ¥{floor}/{per} (cost ¥{cost} × {markup})',
  '分组中 {name} 的最终售价低于成本，请明确确认后保存':
    'In this group, {name} would sell below cost. Confirm to save it anyway.',
  '分组中 {name} 的最终售价低于保护价，请明确确认后保存':
    'In this group, {name} would sell below the floor price. Confirm to save it anyway.',
  出图售价: 'Image price',
  视频售价: 'Video price',
  输入售价: 'Input price',
  输出售价: 'Output price',
  缓存命中售价: 'Cache hit price',
  '1小时缓存写入售价': '1-hour cache write price',
  缓存写入售价: 'Cache write price',
  配音售价: 'Dubbing price',
  '百万 token': '1M tokens',

  // What the backend reports to the console.
  '幂等完成写入失败（演示数据）': 'completion could not be recorded (demo data)',
  '网关应答 {code}': 'Gateway answered {code}',
  '{m} 分钟内出现 {n} 次「{code}」，最近一条：{text}':
    '{n} × “{code}” within {m} minutes, most recently: {text}',
  '模型级哨兵连红{n}轮自动转维护': 'Put under maintenance by the sentinel after {n} failed rounds',
} as const satisfies Readonly<Record<string, string>>
