export const EN_API_ERROR_TEXTS = {
  '登录状态无效，请重新登录': 'Session invalid, please sign in again',
  可用余额不足: 'Insufficient balance',
  当前账号无权执行此操作: 'Your account is not allowed to perform this action',
  资源不存在或已被删除: 'Resource not found or has been deleted',
  '操作与已有记录冲突，请刷新后重试': 'Conflicts with an existing record, please refresh and try again',
  '操作过于频繁，请稍后再试': 'Too many requests, please try again later',
  '服务暂时不可用，请稍后重试': 'Service temporarily unavailable, please try again later',
  请求失败: 'Request failed',
  请求已中止: 'Request aborted',
  '网络连接失败，若正在使用代理或加速器，可尝试切换节点或将本站设为直连后重试':
    'Network connection failed; if you are using a proxy or VPN, try switching nodes or bypassing it for this site, then try again',
  发生未知错误: 'An unknown error occurred',
  '没有等到回复，可能已经生效；再试一次也只会生效一次':
    'No response came, but this may have gone through. Trying again won’t do it twice.',
  '没有等到回复，可能已经生效；请先核对，再决定要不要重试':
    'No response came, but this may have gone through. Check before you try again.',
  '刚才的修改没有保存：那里已被别处改过。回到原来的页面可以继续':
    'Your last change wasn’t saved because the same thing was changed elsewhere. Go back to that page to continue.',
  '这条记录已经不在了，可能刚被删除；请关闭后刷新列表':
    'This record is gone; it may have just been deleted. Close this and refresh the list.',
  '登录已过期，请重新登录': 'Session expired, please sign in again',
  '获取版本信息失败，请稍后重试': 'Failed to fetch version info, please try again later',
  服务未返回流式响应: 'Server did not return a streaming response',
  '登录状态已在其他页面更新，请重试': 'Your session was updated in another tab, please try again',
  '浏览器不让本站保存数据，登录状态留不住；请在浏览器设置里允许本站的 Cookie 后重试':
    'Your browser doesn’t let this site store data, so you can’t stay signed in. Allow cookies for this site in your browser settings and try again.',
  '另一个页面的登录操作尚未安全结束，请关闭旧页面后重试':
    'A sign-in operation in another tab has not finished safely, please close the old tab and try again',
  '智能指数：Artificial Analysis 综合 9 项评测的 0-100 分':
    'Intelligence index: Artificial Analysis composite of 9 evals, scored 0-100',
  '编程指数：代码与软件工程类评测综合分':
    'Coding index: composite score across code and software engineering evals',
  '智能体指数：工具调用与多步任务类评测综合分':
    'Agentic index: composite score across tool-use and multi-step task evals',
  '混合价（3:1 输入输出）：各官方 API 牌价，美元/百万 tokens，越低越靠前；与栖川售价无关':
    'Blended price (3:1 input:output): official API list prices, USD per 1M tokens, lower ranks first; unrelated to Qichuan pricing',
  '输出速度：官方 API 实测中位数，tokens/秒': 'Output speed: median measured on official APIs, tokens/sec',
  '（估算）': ' (estimated)',
  'Artificial Analysis · 全指标行业榜（本页数据来源）':
    'Artificial Analysis · Full industry leaderboard (source of this page)',
  '以上为境外网站，能否打开取决于你的网络环境。榜单指数与价格均为第三方对各官方 API 的独立评测（价格为美元牌价），仅供了解行业格局，与栖川在售模型及售价无关。':
    'These are overseas sites; whether they load depends on your network. All indexes and prices come from independent third-party evaluations of official APIs (USD list prices), for industry context only — unrelated to the models Qichuan sells or their prices.',
  '模型名称暂时取不到，下面按模型 ID 显示': 'Model names are unavailable right now; showing model IDs below',
  仍然关闭: 'Close anyway',
} as const satisfies Readonly<Record<string, string>>
