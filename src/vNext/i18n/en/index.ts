import { EN_ACCOUNT_TEXTS } from './account'
import { EN_ADMIN_PRICING_TEXTS } from './adminPricing'
import { EN_API_ERROR_TEXTS } from './apiError'
import { EN_AUTH_TEXTS } from './auth'
import { EN_BOOT_TEXTS } from './boot'
import { EN_CHAT_TEXTS } from './chat'
import { EN_CHAT_HOME_TEXTS } from './chatHome'
import { EN_EXPORT_TEXTS } from './export'
import { EN_EXTRA_TEXTS } from './extra'
import { EN_MEMORY_CHECKIN_TEXTS } from './memoryCheckin'
import { EN_METAPHYSICS_TEXTS } from './metaphysics'
import { EN_PRESET_TEXTS } from './preset'
import { EN_ROLEPLAY_TEXTS } from './roleplay'
import { EN_SERVER_TEXTS } from './server'
import { EN_SHELL_TEXTS } from './shell'
import { EN_STUDIO_TEXTS } from './studio'
import { EN_WALLET_TEXTS } from './wallet'

export { EN_SERVER_TEXTS }

/** The English of every interface text outside the console. Where two areas hold one key, the later area wins. */
export const EN_DICTIONARY: Readonly<Record<string, string>> = {
  ...EN_SERVER_TEXTS,
  ...EN_EXTRA_TEXTS,
  ...EN_ADMIN_PRICING_TEXTS,
  ...EN_BOOT_TEXTS,
  ...EN_CHAT_TEXTS,
  ...EN_CHAT_HOME_TEXTS,
  ...EN_STUDIO_TEXTS,
  ...EN_ACCOUNT_TEXTS,
  ...EN_WALLET_TEXTS,
  ...EN_SHELL_TEXTS,
  ...EN_AUTH_TEXTS,
  ...EN_API_ERROR_TEXTS,
  ...EN_EXPORT_TEXTS,
  ...EN_ROLEPLAY_TEXTS,
  ...EN_METAPHYSICS_TEXTS,
  ...EN_PRESET_TEXTS,
  ...EN_MEMORY_CHECKIN_TEXTS,
}
