import type { CacheWriteWarningCode } from '../../core/api/types'

/** Text keys for what a usage record says about the billing of its cache writes. */
export const CACHE_WRITE_WARNINGS: Readonly<Record<CacheWriteWarningCode, string>> = {
  UNREQUESTED_1H: '本次未选择1小时，仍按默认缓存写入价结算',
  DURATION_UNKNOWN: '缓存写入时长未完整记录，请以本条计费档为准',
  DURATION_INCONSISTENT: '缓存写入时长分项与总数不一致，请核对本条账单',
}
