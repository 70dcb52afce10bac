import { describe, expect, it } from 'vitest'
import { type SourceFile, sourceFiles } from './sources'

describe('styles', () => {
  // Stylesheets stay once they are loaded: what a wing does to a foreign class, it does to every page.
  it('of a wing touch no element outside it', () => {
    const found = trespasses(sourceFiles(/\.css$/)).map(
      ({ file, selector }) =>
        `${file}: "${selector}" styles elements of others too. Name a class of this wing in it, or rename its own.`,
    )
    expect(found).toEqual([])
  })

  it.each([
    ['a class of another wing', '.qc-card, .qc-fold > h3 {}', ['.qc-fold > h3']],
    ['a class of the kit', '@media (width > 9px) { .qc-btn:hover {} }', ['.qc-btn:hover']],
    ['two classes of the kit', '.qc-sheet > .qc-btn {}', ['.qc-sheet > .qc-btn']],
    ['a variant of the kit', '.qc-btn.is-text {}', ['.qc-btn.is-text']],
    ['a state of the kit', '.qc-btn[aria-pressed="true"] {}', ['.qc-btn[aria-pressed="true"]']],
    ['a theme', '[data-theme="dark"] .qc-btn {}', ['[data-theme="dark"] .qc-btn']],
    ['an element', 'button {}', ['button']],
    ['the kit inside a container of the wing', '.qc-card > :is(.qc-btn, .qc-sheet) {}', []],
    ['the kit in a place', ':root[data-world="xing"] .qc-btn {}', []],
    ['a variant of its own', '.qc-btn.is-golden {}', []],
    ['values for the whole page', ':root, [data-theme="dark"] { --card-width: 9px; }', []],
  ])('%s: %s', (_, text, expected) => {
    const found = trespasses([
      { path: 'wallet/card.css', text },
      { path: 'chat/fold.css', text: '.qc-fold { gap: 8px; }' },
      { path: 'shell/kit/ui/kit.css', text: '/* .qc-card */ .qc-btn {} .qc-btn.is-text {} .qc-sheet {}' },
    ])
    expect(found.filter(({ file }) => file === 'wallet/card.css').map(({ selector }) => selector)).toEqual(
      expected,
    )
  })
})

interface Rule {
  readonly file: string
  readonly selector: string
}

/** The selectors of wings that name nothing of their own: only what the kit, the roof or another wing styles too. */
function trespasses(files: readonly SourceFile[]): Rule[] {
  const rules = files.flatMap(({ path, text }) =>
    selectorsOf(text).map(selector => ({ file: path, selector })),
  )
  const owners = new Map<string, Set<string>>()
  for (const { file, selector } of rules) {
    const names = namesIn(selector).join()
    owners.set(names, (owners.get(names) ?? new Set()).add(ownerOf(file)))
  }
  return rules.filter(({ file, selector }) => {
    const isForeign = (names: string) => [...(owners.get(names) ?? [])].some(owner => owner !== ownerOf(file))
    const names = namesIn(selector)
    return (
      ownerOf(file) !== 'shell' &&
      !/^(:root|\[data-[^\]]+\])+$/.test(selector) &&
      (isForeign(names.join()) || names.every(name => name.startsWith('.') && isForeign(name)))
    )
  })
}

function selectorsOf(css: string): string[] {
  const plain = css.replace(/\/\*[\s\S]*?\*\//g, '').replace(/@keyframes[^{]*\{([^{}]*\{[^{}]*\})*\s*\}/g, '')
  return [...plain.matchAll(/([^{};]+)\{/g)]
    .map(match => (match[1] ?? '').trim())
    .filter(prelude => !prelude.startsWith('@'))
    .flatMap(prelude => prelude.split(/,(?![^()]*(?:\([^()]*\)[^()]*)*\))/))
    .map(selector => selector.trim())
}

/** Classes and places; not themes and states, which every page has. */
function namesIn(selector: string): string[] {
  const names = selector.match(/\.[a-z][\w-]*|\[data-(?!theme)[\w-]+/gi) ?? []
  return [...new Set(names)].sort()
}

function ownerOf(file: string): string {
  return file.split('/')[0] ?? ''
}
