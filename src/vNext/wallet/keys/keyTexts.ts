import { getBuildConfig } from '../../core/bootstrap'
import { isApiError } from '../../core/errors'

export type DesktopTool = 'claude' | 'codex'

/**
 * The host that outside programs call. A build without a public address is served from its backend's own
 * origin, or names the backend itself.
 */
export function apiHost(): string {
  const { publicApiHost, apiBaseUrl } = getBuildConfig()
  return (publicApiHost || apiBaseUrl || globalThis.location?.origin || '').replace(/\/+$/, '')
}

/** What clients of the OpenAI interface are given as their base address. */
export const keyEndpoint = (host = apiHost()): string => toolEndpoint('codex', host)

/** Claude Code adds the version to the address itself. */
export const toolEndpoint = (tool: DesktopTool, host: string): string =>
  host.replace(/\/+$/, '') + (tool === 'codex' ? '/v1' : '')

export const formatConnectionInfo = (endpoint: string, secret: string): string => `${endpoint}\n${secret}`

export interface NamedSecret {
  readonly name: string
  readonly secret: string
}

/** One line per key, for a spreadsheet. */
export const formatKeyExport = (rows: readonly NamedSecret[]): string =>
  rows.map(({ name, secret }) => `${name.replace(/[\t\r\n]+/g, ' ')}\t${secret}`).join('\n')

/** An older key, of which the backend kept no secret: rotating it gives one that can be shown. */
export const isSecretNotRecoverable = (error: unknown): boolean =>
  isApiError(error) && error.code === 'SECRET_NOT_RECOVERABLE'
