import type { ReferralConfig } from '../../../core/api/types'
import { BUILD_SETTINGS } from '../../../core/settings'

/** Yuan with as many decimals as it takes: 3, 2.5, 2.55. */
function bonusText(microunits: number): string {
  const yuan = microunits / 1_000_000
  return Number.isInteger(yuan) ? String(yuan) : yuan.toFixed(2).replace(/0$/, '')
}

function inviteLink(code: string): string {
  const host = BUILD_SETTINGS.publicHost || (globalThis.location?.origin ?? '')
  return `${host}/start?invite=${encodeURIComponent(code)}`
}

/** What a user sends to friends. Lines about the bonus are left out while there is none. */
export function inviteShareText(config: ReferralConfig, code: string): string {
  const hasBonus = config.enabled && config.inviteeBonusMicrounits > 0
  const values: Record<string, string> = {
    '{code}': code,
    '{link}': inviteLink(code),
    '{bonus}': bonusText(config.inviteeBonusMicrounits),
  }
  return (config.shareText || config.shareTextDefault)
    .split('\n')
    .filter(line => hasBonus || !line.includes('{bonus}'))
    .map(line => line.replace(/\{(?:code|link|bonus)\}/g, placeholder => values[placeholder] ?? placeholder))
    .join('\n')
    .trim()
}
