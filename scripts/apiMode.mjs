/** The backend that the page is built for: an empty setting means the real one. */
export function apiMode(setting = process.env.QC_API_MODE) {
  const mode = setting || 'live'
  // The demo accepts every password: nobody shall get it by a slip of the pen.
  if (mode === 'live' || mode === 'mock') return mode
  throw new Error(`QC_API_MODE is "${mode}"; it must be "live" (or empty) or "mock".`)
}
