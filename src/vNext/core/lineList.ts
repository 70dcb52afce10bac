export function withoutTrailingSlashes(address: string): string {
  return address.replace(/\/+$/, '')
}

const isLoopback = (host: string) => /^(?:localhost|127(?:\.\d+){3}|\[::1\])$/.test(host)

/** A line carries passwords and conversations: only this very device may be asked in the clear. */
function isSafeLine(line: string): boolean {
  if (!URL.canParse(line)) return false
  const { protocol, hostname } = new URL(line)
  return protocol === 'https:' || (protocol === 'http:' && isLoopback(hostname))
}

/** The further lines of the build setting: safe addresses, each once, without the base address. */
export function parseApiLines(setting: string, baseUrl: string): string[] {
  const base = withoutTrailingSlashes(baseUrl)
  const lines = setting
    .split(',')
    .map(line => withoutTrailingSlashes(line.trim()))
    .filter(line => isSafeLine(line) && line !== base)
  return [...new Set(lines)]
}
