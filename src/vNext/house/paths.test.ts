import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { describe, expect, it } from 'vitest'

const ROOT = join(import.meta.dirname, '../../..')

const listed = spawnSync('git', ['ls-files', '-z', '--cached', '--others', '--exclude-standard'], {
  cwd: ROOT,
  encoding: 'utf8',
})
const files = (listed.stdout ?? '').split('\0').filter(file => file && existsSync(join(ROOT, file)))

describe('paths', () => {
  // Only git knows both of two such files on a disk that keeps one of them.
  it.skipIf(files.length === 0)('differ in more than case, so that every disk can hold them', () => {
    expect(clashes(files)).toEqual([])
  })

  it.each([
    [['chat/Composer.tsx', 'chat/composer.ts'], [['chat/Composer', 'chat/composer']]],
    [['chat/List/a.ts', 'chat/list/b.ts'], [['chat/List', 'chat/list']]],
    [['docs/Map.md', 'docs/map.md'], [['docs/Map.md', 'docs/map.md']]],
    [['chat/list/Row.tsx', 'chat/row.ts', 'chat/row.css', 'chat/row.test.ts'], []],
  ])('%j', (paths, expected) => {
    expect(clashes(paths)).toEqual(expected)
  })
})

/** Files and folders that a disk blind to case takes for one, as does an import without the ending. */
function clashes(paths: readonly string[]): string[][] {
  const spellings = new Map<string, Set<string>>()
  for (const path of paths) {
    const segments = path.replace(/\.[cm]?[jt]sx?$/, '').split('/')
    for (const end of segments.keys()) {
      const name = segments.slice(0, end + 1).join('/')
      const key = name.toLowerCase()
      spellings.set(key, (spellings.get(key) ?? new Set()).add(name))
    }
  }
  return [...spellings.values()].map(names => [...names]).filter(names => names.length > 1)
}
