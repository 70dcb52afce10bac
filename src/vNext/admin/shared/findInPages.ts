import type { Page } from '../../core/api/types'

/** For records that the backend hands out in lists alone: looks page by page, until there is none left. */
export async function findInPages<Item extends { readonly id: string }>(
  load: (cursor?: string) => Promise<Page<Item>>,
  id: string,
): Promise<Item | undefined> {
  let page = await load()
  while (true) {
    const found = page.items.find(item => item.id === id)
    if (found || !page.nextCursor) return found
    page = await load(page.nextCursor)
  }
}
