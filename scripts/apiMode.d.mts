/** The backend that the page is built for; fails for a word that names none. */
export function apiMode(setting?: string): 'live' | 'mock'
