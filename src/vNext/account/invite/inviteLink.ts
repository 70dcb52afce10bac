import { BUILD_SETTINGS } from '../../core/settings'

const SHARE_TEXT_URL_PATTERN = /https?:\/\/[^\s，。；、）】」"']+/g

/** The page of the public site that welcomes newcomers and fills in their invitation code. */
const INVITE_START_PAGE = `${BUILD_SETTINGS.publicHost}/start`

/** The link that the invitation text names, or else the one to the start page; null without a code or a site. */
export function buildInviteLink(shareText: string, code: string): string | null {
  const ownCode = code.trim()
  if (!ownCode) return null
  const named = shareText.match(SHARE_TEXT_URL_PATTERN)?.find(url => /[?&#]invite=/.test(url))
  if (named) return named
  return BUILD_SETTINGS.publicHost ? `${INVITE_START_PAGE}?invite=${encodeURIComponent(ownCode)}` : null
}

/** Empty for what is no address. */
export function urlHost(url: string): string {
  return URL.canParse(url) ? new URL(url).host : ''
}
