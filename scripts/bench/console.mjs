const SLOWED = 4
const USERS = 2000
const MODELS = 1000

/**
 * The longest that long lists of the admin console keep the page busy at once, on a machine slowed down four times.
 * What takes less than 50 ms is not felt, and counts as 0.
 */
export async function measureConsole(browser, baseUrl) {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 }, locale: 'zh-CN' })
  await page.addInitScript(fillLists, { users: USERS, models: MODELS })
  await page.goto(`${baseUrl}/?role=admin#/admin/users`)
  await page.getByRole('button', { name: '我知道了' }).click()
  const client = await page.context().newCDPSession(page)
  const longest = async work => {
    await page.getByRole('row').nth(8).waitFor()
    await page.waitForTimeout(1500)
    await client.send('Emulation.setCPUThrottlingRate', { rate: SLOWED })
    await page.evaluate(() => {
      window.longTasks = [0]
    })
    await work()
    await page.waitForTimeout(1000)
    await client.send('Emulation.setCPUThrottlingRate', { rate: 1 })
    return page.evaluate(() => Math.round(Math.max(...window.longTasks)))
  }

  const standing = await Promise.all(
    ['已停用', '全部'].map(name => placeOf(page.getByRole('radio', { name }))),
  )
  const usersMs = await longest(async () => {
    for (const place of standing) await press(page, place)
    await scroll(page)
    await resizeColumn(page)
  })
  await page.goto(`${baseUrl}/?role=admin#/admin/models`)
  await page.reload()
  const folds = await Promise.all(
    ['折叠全部', '展开全部'].map(name => placeOf(page.getByRole('button', { name }))),
  )
  const modelsMs = await longest(async () => {
    for (const place of folds) await press(page, place)
  })
  await page.close()
  return { usersMs, modelsMs }
}

/** By its place on the screen: looking for an element takes time of the page itself. */
async function placeOf(element) {
  const { x, y, width, height } = await element.boundingBox()
  return { x: x + width / 2, y: y + height / 2 }
}

async function press(page, { x, y }) {
  await page.mouse.move(x, y)
  await page.waitForTimeout(100)
  await page.mouse.down()
  await page.mouse.up()
  await page.waitForTimeout(1500)
}

async function scroll(page) {
  await page.mouse.move(700, 500)
  for (let step = 0; step < 120; step++) {
    await page.mouse.wheel(0, 120)
    await page.waitForTimeout(16)
  }
  await page.waitForTimeout(500)
}

async function resizeColumn(page) {
  const { x, y } = await placeOf(page.getByRole('separator').nth(2))
  await page.mouse.move(x, y)
  await page.mouse.down()
  for (let step = 0; step < 30; step++) {
    await page.mouse.move(x + step * 3, y)
    await page.waitForTimeout(16)
  }
  await page.mouse.up()
}

function fillLists(counts) {
  window.longTasks = []
  new PerformanceObserver(list => {
    for (const { duration } of list.getEntries()) window.longTasks.push(duration)
  }).observe({ entryTypes: ['longtask'] })

  const many = (rows, count) =>
    Array.from({ length: count }, (_, index) => ({ ...rows[index % rows.length], id: `row-${index}` }))
  window.qcReplaceOperations = ({ admin }) => {
    const users = admin.users({}).then(({ items }) => many(items, counts.users))
    const models = admin.models().then(rows => many(rows, counts.models))
    return {
      announcements: { unacked: async () => [] },
      admin: {
        models: () => models,
        users: async ({ status }) => ({
          items: (await users).filter(user => !status || user.status === status),
          nextCursor: null,
        }),
      },
    }
  }
}
