import { translate } from '../../../core/i18n/translate'

/** How the backend marks the name of a disabled channel. */
export const DISABLED_MARK = '（已停用）'

export const isDisabledChannel = (listed: string): boolean => listed.endsWith(DISABLED_MARK)

/** A channel's name as the backend lists it, with the mark in the user's language. */
export const channelTitle = (listed: string): string =>
  isDisabledChannel(listed) ? listed.slice(0, -DISABLED_MARK.length) + translate(DISABLED_MARK) : listed
