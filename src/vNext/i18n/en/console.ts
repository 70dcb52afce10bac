import { EN_ADMIN_CONTENT_TEXTS } from './adminContent'
import { EN_ADMIN_OPS_TEXTS } from './adminOps'
import { EN_ADMIN_ROLEPLAY_TEXTS } from './adminRoleplay'
import { EN_ADMIN_SUPPLY_TEXTS } from './adminSupply'

/** The English of what the console alone shows: a third of all texts, for the few who open it. */
export const EN_CONSOLE_DICTIONARY: Readonly<Record<string, string>> = {
  ...EN_ADMIN_SUPPLY_TEXTS,
  ...EN_ADMIN_OPS_TEXTS,
  ...EN_ADMIN_CONTENT_TEXTS,
  ...EN_ADMIN_ROLEPLAY_TEXTS,
}
