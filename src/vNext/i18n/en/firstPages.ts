import { EN_API_ERROR_TEXTS } from './apiError'
import { EN_AUTH_TEXTS } from './auth'
import { EN_BOOT_TEXTS } from './boot'
import { EN_CHAT_TEXTS } from './chat'
import { EN_CHAT_HOME_TEXTS } from './chatHome'
import { EN_COMMON_TEXTS } from './common'
import { EN_EXPORT_TEXTS } from './export'
import { EN_MEMORY_CHECKIN_TEXTS } from './memoryCheckin'
import { EN_PRESET_TEXTS } from './preset'
import { EN_SHELL_TEXTS } from './shell'

/** The English of the sign-in pages and the chat, which the start waits for. */
export const EN_FIRST_DICTIONARY: Readonly<Record<string, string>> = {
  ...EN_BOOT_TEXTS,
  ...EN_CHAT_TEXTS,
  ...EN_CHAT_HOME_TEXTS,
  ...EN_SHELL_TEXTS,
  ...EN_AUTH_TEXTS,
  ...EN_API_ERROR_TEXTS,
  ...EN_EXPORT_TEXTS,
  ...EN_PRESET_TEXTS,
  ...EN_MEMORY_CHECKIN_TEXTS,
  ...EN_COMMON_TEXTS,
}
