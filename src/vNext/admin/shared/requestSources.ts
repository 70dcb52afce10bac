/** Where a request came from. Others show as the backend calls them. */
export const REQUEST_SOURCE_LABELS: Readonly<Partial<Record<string, string>>> = {
  app: 'App',
  api: 'API',
  internal: '内部',
}
