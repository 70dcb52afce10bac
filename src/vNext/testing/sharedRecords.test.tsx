// @vitest-environment jsdom
import { act } from 'react'
import { expect, it } from 'vitest'
import { LazyPart } from '../shell/kit/ui/LazyPart'
import { pageAt } from '../shell/routes/pages'
import { openTestPage } from './openTestPage'
import { type Question, SHARED_RECORDS, type SharedRecord, type Side } from './sharedRecords'

const DIALOG: Question = { mine: '你填的', theirs: '现在的', agree: ['保存'] }

/** Changes a record on its real page, lets a colleague change it behind the page's back, and then saves. */
async function saveAfter(change: object, record: SharedRecord<object>) {
  const { at, given, type, save = '保存' } = record
  const page = await openTestPage(null, { address: at })
  await given?.(page.api)
  await page.show(<LazyPart source={pageAt(at)} />)

  const appears = (name: string) => page.until(() => page.has(name))
  const press = async (names: readonly string[]) => {
    for (const name of names) {
      await appears(name)
      await page.click(name)
    }
  }
  const read = async () => {
    const [first = {}] = [await record.read(page.api)].flat()
    return first
  }

  await press(record.press ?? [])
  if (type) {
    await appears(type)
    await page.type(type, wordsOf(record).mine)
  }
  await act(async () => record.write(page.api, await read(), change))
  await (save === 'Enter' ? page.press(save) : press([save]))
  return {
    ...page,
    press,
    /** The record once the page has said that it is saved. */
    saved: async () => {
      await page.until(() => page.toasts().length > 0)
      return act(read)
    },
  }
}

function wordsOf({ mine, theirs = {}, words }: SharedRecord<object>): Record<Side, string> {
  const textOf = (change: object) => String(Object.values(change)[0])
  return words ?? { mine: textOf(mine), theirs: textOf(theirs) }
}

it.each(SHARED_RECORDS)('$what: a colleague’s change stays beside one’s own', async record => {
  const { mine, besides, both = { ...mine, ...besides }, question } = record
  const page = await saveAfter(besides, record)
  if (question?.isAlways) await page.press(question.agree)
  expect(await page.saved()).toMatchObject(both)
})

const contradictions = SHARED_RECORDS.flatMap(({ theirs, ...record }) =>
  (['mine', 'theirs'] as const).flatMap(kept => (theirs ? { ...record, theirs, kept } : [])),
)

it.each(contradictions)('$what: where both wrote something else, $kept can be kept', async record => {
  const { mine, theirs, kept, question = DIALOG } = record
  const page = await saveAfter(theirs, record)
  const words = wordsOf(record)
  const choice = (side: Side) =>
    [
      ...page.element.querySelectorAll<HTMLElement>('[role=radiogroup]:not([aria-label=""]) [role=radio]'),
    ].find(({ textContent: text }) => text.startsWith(question[side]) && text.endsWith(words[side]))
  await page.until(() => choice('mine') && choice('theirs'))
  await page.perform(() => choice(kept)?.click())
  await page.press(question.agree)
  expect(await page.saved()).toMatchObject({ mine, theirs }[kept])
})
