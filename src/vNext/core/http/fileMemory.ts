import type { SessionStore } from '../session/types'

const MEMORY_BYTES = 96 * 1024 * 1024

/**
 * Answers a file from memory when it was fetched before. The browser's own cache would keep a user's pictures
 * on the disk after the sign-out; these go with the user.
 */
export function createFileMemory(session: SessionStore) {
  /** The least recently used one comes first. */
  const files = new Map<string, Blob>()
  let bytes = 0
  let owner = session.getUser()?.id

  const forget = (path: string) => {
    bytes -= files.get(path)?.size ?? 0
    files.delete(path)
  }
  session.subscribe(() => {
    const user = session.getUser()?.id
    if (user === owner) return
    owner = user
    files.clear()
    bytes = 0
  })

  return async (path: string, fetchFile: () => Promise<unknown>): Promise<unknown> => {
    const known = files.get(path)
    const askedBy = owner
    const file = known ?? (await fetchFile())
    if (!(file instanceof Blob) || askedBy !== owner) return file
    forget(path)
    files.set(path, file)
    bytes += file.size
    for (const oldest of files.keys()) {
      if (bytes <= MEMORY_BYTES) break
      forget(oldest)
    }
    return file
  }
}
