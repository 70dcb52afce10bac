import { EN_FIRST_DICTIONARY } from './firstPages'
import { EN_OTHER_DICTIONARY } from './otherPages'

export { EN_SERVER_TEXTS } from './otherPages'

/** The English of every interface text outside the console, for tests; the application loads the two parts. */
export const EN_DICTIONARY: Readonly<Record<string, string>> = {
  ...EN_OTHER_DICTIONARY,
  ...EN_FIRST_DICTIONARY,
}
