import { expect, test } from '@playwright/test'
import { presets } from '../src/vNext/testing/records/presets'
import { openDemo } from './demo'

test('rows that get their real heights above the view leave it where it is, also where the browser does not see to it', async ({
  page,
}) => {
  await page.addInitScript(() => {
    const supports = CSS.supports.bind(CSS)
    CSS.supports = (...asked: [string]) => asked[0] !== 'overflow-anchor' && supports(...asked)
    const sheet = new CSSStyleSheet()
    sheet.replaceSync('* { overflow-anchor: none !important }')
    document.adoptedStyleSheets = [sheet]
  })
  await openDemo(page, '/scenes', {
    answers: { presets: { list: { items: presets(800, { kind: 'scene', official: true }), userMax: 50 } } },
  })
  await expect(page.locator('.qc-preset-cards button').first()).toBeVisible()

  const jumps = await page.locator('.qc-page-scroll').evaluate(async box => {
    const frames = async (count: number) => {
      for (let frame = 0; frame < count; frame += 1) await new Promise(requestAnimationFrame)
    }
    const cardInView = () => {
      const cards = [...box.querySelectorAll('.qc-preset-cards button')]
      return cards.find(card => card.getBoundingClientRect().top > box.clientHeight / 2)
    }
    box.scrollTop = box.scrollHeight / 2
    await frames(60)
    const jumps: number[] = []
    for (let step = 0; step < 60; step += 1) {
      const card = cardInView()
      const before = card?.getBoundingClientRect().top ?? 0
      box.scrollTop -= 40
      await frames(3)
      const jump = Math.round((card?.getBoundingClientRect().top ?? 0) - before - 40)
      if (jump !== 0) jumps.push(jump)
    }
    return jumps
  })
  expect(jumps).toEqual([])
})
