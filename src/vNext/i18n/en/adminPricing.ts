export const EN_ADMIN_PRICING_TEXTS = {
  '默认写入（5分钟）{price}': 'Default write (5 min) {price}',
  '默认缓存写入价 · 5分钟（元/百万，选填）': 'Default cache write price · 5 min (CNY/1M, optional)',
  '1小时缓存写入价（元/百万，选填）': '1-hour cache write price (CNY/1M, optional)',
  '留空 = 关闭1小时缓存': 'Blank = disable 1-hour caching',
  '1小时缓存写入价无效（元/百万，最多6位小数；留空关闭）':
    'Invalid 1-hour cache write price (CNY/1M, up to 6 decimal places; blank = disabled)',
  '默认写入成本 · 5分钟': 'Default write cost · 5 min',
  '1小时缓存写入成本': '1-hour cache-write cost',
  '默认使用5分钟档。1小时仅限 /v1/messages 主动指定，需服务端开通已核实的专用线路；填价不等于开通。App聊天不提供1小时开关。':
    'The 5-minute tier is the default. The 1-hour tier only applies when a /v1/messages request asks for it, and needs a verified dedicated route enabled on the server; setting a price doesn’t enable it. Chats in the app have no 1-hour option.',
  '基础1024单张纯文：{primary}优先，明确拒收才转{fallback}；其他规格沿用原路由':
    'Single 1024×1024 images from text only: {primary} first, {fallback} only after an explicit rejection; everything else keeps its usual route',
  '基础1024单张纯文：{primary}优先，{fallback}备用已关闭；其他规格沿用原路由':
    'Single 1024×1024 images from text only: {primary} first, fallback to {fallback} is off; everything else keeps its usual route',
  '仅 Responses 短文本备用，App 聊天仍为单上游':
    'Fallback for short text via Responses only; app chats still use a single upstream',
  '受限短文本备用：{protocols}': 'Limited fallback for short text: {protocols}',
  仅流式请求: 'Streaming requests only',
  '{supplier} · 请求体最多 {bytes} 字节 · 最大输出 {tokens} token；仅主线明确拒收时尝试一次':
    '{supplier} · Request body up to {bytes} bytes · Output limit {tokens} tokens; one attempt only after an explicit rejection by the primary route',
  无可用供应商: 'No enabled supplier',
  '没有启用的供应商来源，需处理供货配置': 'No supplier is enabled for this model; check its supply settings',
  单供应商: 'Single supplier',
  '只有一家供应商；同站多条渠道不能抵御整站故障':
    'Only one supplier; several channels on the same site won’t help if the whole site goes down',
  供应商数未知: 'Supplier count unknown',
  '供应商归属尚未核实，不能把多条渠道当成独立备用':
    'The channels’ suppliers aren’t verified yet, so don’t count them as independent backups',
  '{n} 款在售模型供应商不足 2 家（单一供应商或已无供应商；同站多渠道仍可能一起中断）：{names}':
    '{n} listed model(s) have fewer than 2 suppliers (single supplier or none left; multiple channels on the same site may fail together): {names}',
  '自动配置检查：开': 'Automatic configuration checks: on',
  '自动配置检查：关': 'Automatic configuration checks: off',
  '每 {n} 分钟只读检查渠道配置': 'Read-only channel checks every {n} minutes',
  上次检查: 'Last check',
  '首轮检查进行中…': 'First check in progress…',
  '自动检查只读网关配置，不发生成请求；配置通过不代表供应商鉴权或实际生成成功':
    'Automatic checks only read the gateway configuration and send no generation requests; a pass doesn’t mean that supplier authentication or generation works',
  自动检查间隔: 'Automatic check interval',
  开启自动检查: 'Turn on auto checks',
  自动配置检查: 'Automatic configuration check',
  '成功率来自窗口内真实用户请求。自动检查与媒体手动检查只验证配置，不产生生成费，也不证明能正常出图/出片；文字手动拨测会实际调用上游，提交前说明费用。':
    'Success rates come from real user requests in the time window. Automatic checks and manual media checks only verify the configuration: they cost nothing, but don’t prove that images or videos can be generated. Manual text probes really call the upstream; you’ll see the cost before you confirm.',
  本次生成成功: 'Generation succeeded in this test',
  '只查了配置，没真试': 'Configuration checked only; nothing was actually called',
  检查失败: 'Check failed',
  配置未就绪: 'Configuration incomplete',
  检查连接失败: 'Check couldn’t connect',
  本次生成失败: 'Generation failed in this test',
  尚未验证生成: 'Generation unverified',
  '将只读检查「{name}」的媒体渠道配置，不发生成请求、不产生生成费。配置存在不代表已验证供应商余额、鉴权或成片。':
    'This only reads the media channel configuration of “{name}”. It sends no generation requests and costs nothing. A configuration being in place doesn’t mean the supplier’s balance, authentication, or actual output has been verified.',
  缓存写入计费明细: 'Cache write billing details',
  '报告的写入时长：5分钟 {five} / 1小时 {hour} tokens':
    'Reported write duration: 5 min {five} / 1 hour {hour} tokens',
  '本次选择：{tier}': 'Selected tier: {tier}',
  '1小时缓存': '1-hour cache',
  默认缓存档: 'Default cache tier',
  '默认档计费 {n} tokens · {price}': 'Default tier billed: {n} tokens · {price}',
  '1小时档计费 {n} tokens · {price}': '1-hour tier billed: {n} tokens · {price}',
  '未说明时长：{n} tokens': 'Duration not specified: {n} tokens',
  '历史缓存计费档未记录，不推定为5分钟或1小时':
    'The cache tier of this older record wasn’t saved, so it could be 5 minutes or 1 hour',
  '本次未选择1小时，仍按默认缓存写入价结算':
    '1-hour caching wasn’t selected, so the default cache write price was charged',
  '缓存写入时长未完整记录，请以本条计费档为准':
    'Cache write durations weren’t fully recorded; go by the tier billed here',
  '缓存写入时长分项与总数不一致，请核对本条账单':
    'Cache write durations don’t add up to the total; check this charge',
  采购核对: 'Procurement evidence',
  历史采购证据未记录: 'No procurement evidence recorded',
  '采购实付未知 · 查看证据': 'Actual supplier charge unknown · View evidence',
  '{n}项提醒': '{n} notices',
  采购成本估算: 'Estimated supplier cost',
  '仅按配置价估算，不能当作实际扣费或利润。':
    'Estimated from configured prices only; don’t treat it as the actual charge or profit.',
  用量来源: 'Usage source',
  上游已报告: 'Reported by upstream',
  仅部分上报: 'Partially reported',
  估算: 'Estimated',
  上游请求编号: 'Upstream request ID',
  缺失: 'Missing',
  '供关联日志，仍需与供应商账单核对': 'for matching logs; still needs checking against the supplier’s bill',
  '原始用量与请求证据（已脱敏）': 'Raw usage and request evidence (redacted)',
  供应商实际扣费尚未核实: 'Actual supplier charge not verified yet',
  采购成本按配置价格估算: 'Supplier cost estimated from configured prices',
  '1小时缓存采购价未登记，采购成本未知':
    'No supplier price recorded for 1-hour caching; supplier cost unknown',
  '请求未选择1小时，却收到1小时缓存用量；用户按默认档计费':
    '1-hour cache usage was reported although the request didn’t select it; the user was billed at the default tier',
  '供应商未完整报告用量，存在估算': 'The supplier didn’t report all usage; part of it is estimated',
  音频采购计费单位尚未核实: 'Supplier billing unit for audio not verified yet',
  '当前实际线路尚未配置采购价，成本保持未知，不沿用主线估价':
    'No supplier price is set for the route that was used; the cost stays unknown rather than borrowing the primary route’s estimate',
  缺少上游请求编号: 'Upstream request ID missing',
  本单发生多次上游请求: 'This request took more than one upstream call',
  '结算用量与上游报告不同，请核对分桶':
    'Settled usage differs from what the upstream reported; check the usage breakdown',
  '存在缓存写入，但上游未说明保存5分钟还是1小时':
    'There were cache writes, but the upstream didn’t say whether they last 5 minutes or 1 hour',
  '前次尝试费用待核，总采购成本未知':
    'The cost of an earlier attempt is still to be checked; total supplier cost unknown',
  '交付部分采购估算：{price}；不是全部尝试的总费用':
    'Estimated supplier cost for delivered output: {price}; this is not the total cost of all attempts',
  '用户费用为服务端实际结算值；失败或取消是否扣费以本条金额为准。采购成本另列，估算不能当作供应商实际扣费或利润。':
    'User costs are the amounts actually settled by the server; if a request failed or was cancelled, the amount shown is what was charged. Supplier costs are listed separately; don’t treat estimates as the supplier’s actual charge or as profit.',
  上游模型: 'Upstream model',
  缓存写入: 'Cache writes',
  网关计费组: 'Gateway billing group',
  供应商计费组: 'Supplier billing group',
  线路所属组: 'Channel membership group',
  中转站账号: 'Reseller account',
  Key限额: 'Key quota',
  '密钥限额（不是账号余额）': 'Key quota (not the account balance)',
  手填记录: 'Manual record',
  账号余额: 'Account balance',
  '充值价和额度换算请填正数；不清楚请留空':
    'Recharge price and quota count must be positive numbers; leave them blank if unsure',
  '金额请填数字（按所选单位），留空表示未知':
    'The amount must be a number (in the selected unit); leave it blank if unknown',
  '账号余额、密钥限额与手填记录分别显示。站内单位不是美元；人民币仅按填写的充值价折算。':
    'Account balances, key quotas, and manual records are shown separately. Site units aren’t US dollars; CNY values are only converted at the recharge price you entered.',
  旧值: 'Old value',
  上次成功读取: 'Last successful read',
  '没有成功读取时间，金额尚未核实': 'No successful read yet; amount not verified',
  按填写充值价折算: 'At your recharge price:',
  '中转站账号仅读取明确的账号余额；Key限额不能代表采购账户余额；官方地址内置；手填不自动拉取':
    'Reseller account: reads the account balance only when it’s clearly reported. Key quota: doesn’t reflect the supplier account’s balance. Official accounts: the address is built in. Manual: never updated automatically.',
  站内: 'Site units',
  '每1单位实际充值价（人民币，可空）': 'Actual recharge price per unit (CNY, optional)',
  '只用于余额折算；不清楚请留空，不改变模型售价。':
    'Only used to convert balances; doesn’t change model prices. Leave it blank if unsure.',
  '每1站内单位对应quota数（可空）': 'Quota count per site unit (optional)',
} as const satisfies Readonly<Record<string, string>>
