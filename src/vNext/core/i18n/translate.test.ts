// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'

const KEY = 'parley-ui-lang'

/** The module as a new page loads it. */
async function start(query = '', stored?: string) {
  vi.resetModules()
  localStorage.clear()
  if (stored) localStorage.setItem(KEY, stored)
  history.replaceState(null, '', `/${query}`)
  const texts = await import('./translate')
  await texts.languageReady
  return texts
}

beforeEach(() => history.replaceState(null, '', '/'))

it.each([
  ['nothing is stored', '', undefined, 'zh', 'zh'],
  ['English is stored', '', 'en', 'en', 'en'],
  ['the address asks for the other language', '?lang=zh', 'en', 'zh', 'en'],
  ['the address asks and nothing is stored', '?lang=en', undefined, 'en', null],
  ['the address asks for an unknown language', '?lang=fr', undefined, 'zh', 'zh'],
])('chooses the start language when %s', async (_, query, stored, language, kept) => {
  const { currentLanguage } = await start(query, stored)
  expect(currentLanguage()).toBe(language)
  expect(document.documentElement.lang).toBe(language === 'zh' ? 'zh-CN' : 'en')
  expect(localStorage.getItem(KEY)).toBe(kept)
})

it('keeps a choice through a reload, whatever the address asked for', async () => {
  const { setLang } = await start('?lang=en&role=user#/me')
  await setLang('zh')
  expect(location.search).toBe('?role=user')
  // The user goes back to the page before.
  history.replaceState({ kept: true }, '', '/?lang=en#/chat')
  dispatchEvent(new PopStateEvent('popstate'))
  expect([location.search, location.hash, history.state]).toEqual(['', '#/chat', { kept: true }])
})

it.each([
  ['follows another tab', '', ['en'], 'en'],
  ['follows it back before the texts have come', '', ['en', 'zh'], 'zh'],
  ['keeps to the language that its own address asks for', '?lang=zh', ['en'], 'zh'],
])('%s, and stores nothing itself', async (_, query, chosen, language) => {
  const { currentLanguage, prepareLang } = await start(query, 'zh')
  const store = vi.spyOn(Storage.prototype, 'setItem')
  for (const lang of chosen) {
    localStorage.setItem(KEY, lang)
    dispatchEvent(new StorageEvent('storage', { key: KEY }))
  }
  await prepareLang('en')
  await new Promise(resolve => setTimeout(resolve))
  expect(currentLanguage()).toBe(language)
  expect(store).toHaveBeenCalledTimes(chosen.length)
  store.mockRestore()
})

it('stays as it is when the texts for following another tab cannot be fetched', async () => {
  vi.doMock('../../i18n/en/firstPages', () => Promise.reject(new Error('offline')))
  const { currentLanguage, loadPageTexts } = await start('', 'zh')
  localStorage.setItem(KEY, 'en')
  dispatchEvent(new StorageEvent('storage', { key: KEY }))
  await new Promise(resolve => setTimeout(resolve, 50))
  await loadPageTexts()
  expect(currentLanguage()).toBe('zh')

  vi.doUnmock('../../i18n/en/firstPages')
  dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }))
  await vi.waitFor(() => expect(currentLanguage()).toBe('en'))
})

it('fills placeholders literally and leaves unknown texts as they are', async () => {
  const { translate, loadPageTexts } = await start('', 'en')
  expect(translate('{n} 秒', { n: 3 })).toBe('3s')
  expect(translate('{a}{b}', { a: '$&' })).toBe('$&{b}')
  // No name fills another place, or turns the amount that stands behind it.
  expect(translate('{a}{b}', { a: '{b}\u202e', b: '¥91' })).toBe('{b}¥91')
  expect(translate('constructor')).toBe('constructor')
  // As the backend sends it, and once its texts have followed those of the first pages.
  expect(translate('生成视频 8 秒')).toBe('生成视频 8 秒')
  await loadPageTexts()
  expect(translate('生成视频 8 秒')).toBe('Video generation, 8s')
  expect(translate('内容未通过机审：第 3 字起「毒品」（演示）。请修改对应位置后重试')).toContain(
    '“毒品” at character 3',
  )
})

it('ends in the language chosen last, whichever texts arrive last', async () => {
  const { setLang, currentLanguage, onLanguageChange } = await start()
  const heard = vi.fn()
  onLanguageChange(heard)
  await Promise.all([setLang('en'), setLang('zh')])
  expect([currentLanguage(), localStorage.getItem(KEY)]).toEqual(['zh', 'zh'])
  expect(heard).not.toHaveBeenCalled()
  await Promise.all([setLang('en'), setLang('en')])
  expect(currentLanguage()).toBe('en')
  expect(heard).toHaveBeenCalledOnce()
})

it.each([
  ['the network is back', () => dispatchEvent(new Event('online'))],
  ['English is chosen again', (texts: Awaited<ReturnType<typeof start>>) => texts.setLang('en')],
])('starts without the English texts when they cannot be fetched, and shows them once %s', async (_, act) => {
  vi.doMock('../../i18n/en/firstPages', () => Promise.reject(new Error('offline')))
  const texts = await start('', 'en')
  const { translate, currentTexts, onLanguageChange } = texts
  expect([translate('重试'), currentTexts()]).toEqual(['重试', null])

  vi.doUnmock('../../i18n/en/firstPages')
  const shown = new Promise<void>(resolve => onLanguageChange(resolve))
  act(texts)
  await shown
  expect(translate('重试')).toBe('Retry')
})
