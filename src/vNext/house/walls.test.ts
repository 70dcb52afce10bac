import { existsSync } from 'node:fs'
import { join, posix } from 'node:path'
import { describe, expect, it } from 'vitest'
import { SOURCES, sourceFiles } from './sources'

interface Layer {
  readonly name: string
  readonly folders: readonly string[]
  /** The other layers that it may import. */
  readonly uses: readonly string[]
  /** What to do instead, for whoever runs into the wall. */
  readonly advice?: string
}

const HOUSE = ['texts', 'ground', 'kit', 'wings', 'roof', 'start']

/** From above to below: each wing may use the doors of those after it. */
const WINGS = ['admin', 'account', 'studio', 'chat', 'roleplay', 'wallet']

/** What only its own files use in the console: the folder of a page, then that of its area. */
const CONSOLE_ROOMS = sourceFiles(/Admin\w+Page\.tsx$/)
  .map(({ path }) => `${posix.dirname(path)}/`)
  .concat('admin/operations/', 'admin/catalog/', 'admin/safety/')

/** Who may import whom. A new folder joins one of these lists and has its walls; the first match holds. */
const LAYERS: readonly Layer[] = [
  { name: 'texts', folders: ['i18n'], uses: [], advice: 'Texts are data and import nothing.' },
  {
    name: 'ground',
    folders: ['core'],
    uses: ['texts'],
    advice: 'The ground knows no screen and no demo: let the caller hand in what it needs.',
  },
  {
    name: 'demo',
    folders: ['demo'],
    uses: ['ground'],
    advice: 'The demo stands in for the server and shares only the ground with the page.',
  },
  {
    name: 'kit',
    folders: ['shell/kit'],
    uses: ['ground'],
    advice: 'The kit serves all pages and knows none: let the page hand in what differs.',
  },
  {
    name: 'wings',
    folders: WINGS,
    uses: ['ground', 'kit'],
    advice: 'Pages stand on the ground and the kit: move down there what they need from elsewhere.',
  },
  // The page of all components is part of no build and shows them over the demo.
  {
    name: 'kit page',
    folders: ['shell/entry/kit', 'shell/entry/kitPage.tsx'],
    uses: [...HOUSE, 'demo'],
  },
  { name: 'start', folders: ['shell/root'], uses: [...HOUSE, 'demo'] },
  {
    name: 'roof',
    folders: ['shell'],
    uses: HOUSE,
    advice: 'Only shell/root loads the demo, so that a live build leaves it out.',
  },
  { name: 'tests', folders: ['testing', 'house'], uses: [...HOUSE, 'demo'] },
]

describe('walls', () => {
  it('stand between the layers', () => {
    const broken = sourceFiles(/\.(tsx?|css)$/).flatMap(({ path, text }) =>
      importsOf(text).flatMap(target => refusal(path, target) ?? []),
    )
    expect(broken).toEqual([])
  })

  it('see every kind of import', () => {
    const source = `
      import type { A } from './a'
      import './b.css'
      import {
        c,
      } from "./c"
      export * from './d'
      const e = import('./e')
      type F = typeof import(\`./f\`)
      @import url("./g.css");
      @import './h.css';
      vi.mock('./mocked')
      import react from 'react'`
    expect(importsOf(source)).toEqual(
      ['./a', './b.css', './c', './d', './e', './f'].concat('./g.css', './h.css'),
    )
  })

  it.each([
    // What must stay possible
    ['core/i18n/translate.ts', '../../i18n/zh', null],
    ['studio/works/list.ts', '../../chat/attachments', null],
    ['studio/works/list.ts', '../images/draft', null],
    ['shell/routes/pages.ts', '../../studio/pages', null],
    ['shell/root/VNextRoot.tsx', '../../demo', null],
    ['shell/entry/kit/Lists.tsx', '../../../demo', null],
    ['wallet/keys/keys.test.ts', '../../demo', null],
    ['wallet/keys/keys.test.ts', '../../testing/openTestPage', null],
    ['admin/operations/pages.ts', './codes/AdminCodesPage', null],
    ['admin/catalog/models/list.ts', '../editor/ModelEditor', null],
    // What must not
    ['i18n/en/chat.ts', '../../core/settings', 'Texts'],
    ['core/storage/keys.ts', '../../shell/kit/ui', 'The ground'],
    ['core/bootstrap.ts', '../demo', 'The ground'],
    ['demo/index.ts', '../shell/kit/format', 'The demo'],
    ['shell/kit/ui/Table.tsx', '../../chat/ChatScreen', 'The kit'],
    ['shell/kit/models/kinds.ts', '../../routes/pages', 'The kit'],
    ['shell/kit/styles/base.css', '../../frames/frame.css', 'The kit'],
    ['studio/works/list.ts', '../../i18n/zh', 'Pages'],
    ['studio/works/list.ts', '../../shell/frames/Frame', 'Pages'],
    ['studio/works/list.ts', '../../demo/media/pictures', 'Pages'],
    ['studio/works/list.ts', '../../account/overlays', 'order'],
    ['roleplay/tavern/card.test.ts', '../../chat/pages', 'order'],
    ['studio/works/list.ts', '../../chat/state/chatState', 'doors'],
    ['studio/works/works.css', '../../chat/view/chatView.css', 'doors'],
    ['studio/works/list.test.ts', '../../chat/state/chatState', 'doors'],
    ['shell/routes/pages.ts', '../../chat/scenes/ScenesPage', 'doors'],
    ['admin/operations/invites/form.ts', '../codes/codePrice', 'another page'],
    ['admin/safety/roleplay/form.ts', '../../catalog/rules/rates', 'another page'],
    ['admin/shared/priceGuard.tsx', '../catalog/rules/rates', 'another page'],
    ['shell/entry/main.tsx', '../../demo', 'Only shell/root'],
    ['shell/entry/main.tsx', './kit/Lists', 'not "kit page"'],
    ['wallet/keys/keys.ts', '../../testing/openTestPage', 'tests alone'],
    ['wallet/keys/keys.ts', '../../core/http/testing', 'tests alone'],
    ['studio/works/list.ts', '../../../../e2e/server/backend', 'no layer'],
    ['library/shelf.ts', '../core/settings', 'no layer'],
    ['chat/view/ChatView.tsx', '../../shell/charts/Bars', 'Pages'],
  ])('%s → %s: %s', (file, target, reason) => {
    const answer = refusal(file, target)
    if (reason === null) expect(answer).toBeNull()
    else expect(answer).toContain(reason)
  })
})

/** The files of this project that a script or a stylesheet imports, as written there. */
function importsOf(text: string): string[] {
  const imports = /\b(?:from|import)\s*\(?\s*(?:url\()?\s*['"`](\.[^'"`]*)/g
  return [...text.matchAll(imports)].map(match => match[1] ?? '')
}

/** What is wrong with an import, in words for whoever wrote it. */
function refusal(file: string, written: string): string | null {
  const target = posix.join(posix.dirname(file), written)
  const [from, to] = [layerOf(file), layerOf(target)]
  const refuse = (reason: string) => `${file} imports ${written}. ${reason}`
  if (!from || !to) {
    return refuse(
      `${from ? target : file} is in no layer. Add its folder to LAYERS in house/walls.test.ts: to the wings if it is an area with pages of its own, to the kit if several of them use it, to the ground if it knows no screen.`,
    )
  }
  if (isTestCode(target) && !isTestCode(file)) return refuse('Test helpers are for tests alone.')
  if (isTestCode(file) && (isTestCode(target) || to.name === 'demo')) return null
  const { uses, advice = '' } = from
  if (to !== from && !uses.includes(to.name)) {
    return refuse(
      `From "${from.name}" one may import ${uses.join(', ') || 'nothing'}, not "${to.name}". ${advice}`,
    )
  }
  if (to.name === 'wings' && wingOf(file) !== wingOf(target)) {
    if (!isDoor(target)) {
      return refuse('Wings are entered through their doors, the files directly in their folder.')
    }
    if (from === to && WINGS.indexOf(wingOf(file)) > WINGS.indexOf(wingOf(target))) {
      return refuse(`The wings have an order: ${WINGS.join(', ')}. Each uses those after it.`)
    }
  }
  const room = CONSOLE_ROOMS.find(folder => target.startsWith(folder))
  if (room && !file.startsWith(room) && !isTestCode(file) && !file.endsWith('/pages.ts')) {
    return refuse('In the console no page loads another page’s code: move what both need to admin/shared.')
  }
  return null
}

function layerOf(path: string): Layer | undefined {
  return LAYERS.find(({ folders }) =>
    folders.some(folder => path === folder || path.startsWith(`${folder}/`)),
  )
}

function isTestCode(path: string): boolean {
  return layerOf(path)?.name === 'tests' || /\.test\.tsx?$|\/testing(\.tsx?|\/.*)?$/.test(path)
}

function wingOf(path: string): string {
  return path.split('/')[0] ?? ''
}

function isDoor(path: string): boolean {
  // An index makes an inner folder look like a file.
  return path.split('/').length === 2 && !existsSync(join(SOURCES, path, 'index.ts'))
}
