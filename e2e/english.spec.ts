import { expect, type Page, test } from '@playwright/test'
import { sourceTexts } from '../src/vNext/house/sourceTexts'
import { EN_DICTIONARY, EN_SERVER_TEXTS } from '../src/vNext/i18n/en'
import { UNTRANSLATED } from '../src/vNext/i18n/untranslated'
import { ROUTES } from '../src/vNext/shell/kit/routing/routeInfo'
import { skipIntroductions } from './settledUser'

const CHINESE = /[\u3400-\u9fff]+/

/** Chosen to stay Chinese in English, and what people wrote in the same words as the interface. */
const KEPT = [/^内容由 AI 生成$/, /^当前状态$/, /^调整「.*」列宽$/, /^模型 Nano Banana 已上线$/, /^毒品$/]

/** Here the console shows as it was written what the users' pages translate. */
const EDITED_AT = ['/admin/presets', '/admin/suggestions']

const ALL_PATHS = Object.keys(ROUTES)
const CRAWLS = {
  'before the console': ALL_PATHS.filter(path => !path.startsWith('/admin')),
  'in the console': ALL_PATHS.filter(path => path.startsWith('/admin')),
}

for (const [name, paths] of Object.entries(CRAWLS)) {
  test(`English pages show no Chinese but what people, models and the backend have written: ${name}`, async ({
    page,
  }) => {
    test.setTimeout(180_000)
    await skipIntroductions(page.context())
    await page.goto('/?lang=en&role=admin')
    const found = new Set<string>()
    for (const path of paths) {
      await page.evaluate(path => location.assign(`#${path}`), path)
      await settled(page)
      const texts = EDITED_AT.includes(path) ? INTERFACE : [...INTERFACE, ...FROM_SERVER]
      for (const text of await textsOf(page)) if (isUntranslated(text, texts)) found.add(`${path}: ${text}`)
    }
    expect([...found]).toEqual([])
  })
}

/** What stands in the place of a page, or of its records, until they are there. */
const UNFINISHED = '.qc-spinner, .qc-skeleton, [aria-busy="true"]'

/** The page has come to rest: nothing loads, and its words stay the same for a moment. */
async function settled(page: Page): Promise<void> {
  let before = ''
  await expect
    .poll(
      async () => {
        const now = await page.locator('body').innerText()
        const isSame = now === before && now.length > 20 && (await page.locator(UNFINISHED).count()) === 0
        before = now
        return isSame
      },
      { intervals: [300] },
    )
    .toBe(true)
}

/** All that is read or read out: texts, and the names that stand in attributes. */
const textsOf = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const texts: string[] = []
    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    while (walker.nextNode()) {
      if (!walker.currentNode.parentElement?.closest('script, style')) {
        texts.push(walker.currentNode.textContent ?? '')
      }
    }
    for (const element of document.querySelectorAll('*')) {
      for (const name of ['aria-label', 'title', 'placeholder', 'alt']) {
        texts.push(element.getAttribute(name) ?? '')
      }
    }
    return texts
  })

const KEPT_FILES = UNTRANSLATED.flatMap(({ files = [] }) => files)

/** What the demo's people have written, and all that stays Chinese on purpose, in one piece. */
const WRITTEN = [
  ...sourceTexts(path => path.startsWith('demo/') || KEPT_FILES.includes(path)).map(({ text }) => text),
  ...UNTRANSLATED.flatMap(({ texts = [] }) => texts),
].join('\n')

/** The texts with anything in their places for values. */
const shapesOf = (texts: readonly string[]): readonly RegExp[] =>
  texts
    .filter(text => CHINESE.test(text.replaceAll(/\{\w+\}/g, '')))
    .map(text => text.split(/\{\w+\}/).map(part => part.replaceAll(/[$()*+.?[\\\]^{|}]/g, '\\$&')))
    .map(parts => new RegExp(`^${parts.join('.{1,40}')}$`))

const FROM_SERVER = shapesOf(Object.keys(EN_SERVER_TEXTS))
const INTERFACE = shapesOf(Object.keys(EN_DICTIONARY).filter(key => !Object.hasOwn(EN_SERVER_TEXTS, key)))

/** One of the texts that have a translation, or one that nobody in the demo has written. */
function isUntranslated(text: string, translated: readonly RegExp[]): boolean {
  const words = text.trim()
  if (!CHINESE.test(words) || KEPT.some(kept => kept.test(words))) return false
  return (
    translated.some(shape => shape.test(words)) ||
    (words.match(new RegExp(CHINESE, 'g')) ?? []).some(part => !WRITTEN.includes(part))
  )
}
