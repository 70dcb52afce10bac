/** What the demo backend can play; the label is a text key. */
export const MOCK_SCENARIOS = [
  { id: 'normal', label: '正常' },
  { id: 'slow', label: '慢网络' },
  { id: 'empty', label: '空数据' },
  { id: 'error', label: '请求失败' },
  { id: 'streamfail', label: '生成中断' },
  { id: 'ctxtimeout', label: '内容过长超时' },
  { id: 'insufficient', label: '余额不足' },
  { id: 'forbidden', label: '无管理权限' },
  { id: 'searchunconfigured', label: '搜索未开通' },
] as const

export type MockScenario = (typeof MOCK_SCENARIOS)[number]
export type MockScenarioId = MockScenario['id']

export function isMockScenario(value: unknown): value is MockScenarioId {
  return MOCK_SCENARIOS.some(scenario => scenario.id === value)
}

/** The scenario that the address asks for: `#/chat?scenario=slow`. */
export function scenarioFromHash(hash: string): MockScenarioId {
  const scenario = new URLSearchParams(hash.split('?')[1] ?? '').get('scenario')
  return isMockScenario(scenario) ? scenario : 'normal'
}
