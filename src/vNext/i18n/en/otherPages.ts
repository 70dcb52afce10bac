import { EN_ACCOUNT_TEXTS } from './account'
import { EN_ADMIN_PRICING_TEXTS } from './adminPricing'
import { EN_EXTRA_TEXTS } from './extra'
import { EN_METAPHYSICS_TEXTS } from './metaphysics'
import { EN_ROLEPLAY_TEXTS } from './roleplay'
import { EN_SERVER_TEXTS } from './server'
import { EN_STUDIO_TEXTS } from './studio'
import { EN_WALLET_TEXTS } from './wallet'

export { EN_SERVER_TEXTS }

/** The English of all other pages but the console, and of what the backend writes. */
export const EN_OTHER_DICTIONARY: Readonly<Record<string, string>> = {
  ...EN_SERVER_TEXTS,
  ...EN_EXTRA_TEXTS,
  ...EN_ADMIN_PRICING_TEXTS,
  ...EN_STUDIO_TEXTS,
  ...EN_ACCOUNT_TEXTS,
  ...EN_WALLET_TEXTS,
  ...EN_ROLEPLAY_TEXTS,
  ...EN_METAPHYSICS_TEXTS,
}
