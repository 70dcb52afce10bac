// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { demoUser } from '../../../core/demo/session'
import { currentLanguage, prepareLang } from '../../../core/i18n/translate'
import { readAppearance } from '../../../shell/kit/theme/appearance'
import { openTestPart } from '../../../testing/openTestPart'
import { AppearanceSheet } from './AppearanceSheet'

const userAvatar = () => readAppearance(demoUser.id).userAvatar

it('takes any emoji as an avatar, and leads the keyboard past the picker', async () => {
  const { click, type, press, find, has } = await openTestPart(<AppearanceSheet open onClose={() => {}} />)
  await click('预设头像 paper')
  find('预设头像 paper').focus()
  await press('ArrowRight')
  expect(has('自定义表情')).toBe(true)
  expect(userAvatar()).toEqual({ kind: 'preset', value: 'paper' })

  await type('自定义表情', ' 1234567🐟 ')
  await click('使用')
  expect(userAvatar()).toEqual({ kind: 'emoji', value: '1234567' })
  expect(has('自定义表情')).toBe(false)
  expect(document.activeElement).toBe(find('表情头像'))

  await click('AI 表情头像')
  await click('使用 🦊')
  expect(readAppearance(demoUser.id).aiAvatar).toEqual({ kind: 'emoji', value: '🦊' })

  find('表情头像').focus()
  await press('ArrowRight')
  expect(userAvatar()).toEqual({ kind: 'preset', value: 'initial' })
})

it('takes the language that was chosen last, though the texts of another arrive after it', async () => {
  const { perform, find } = await openTestPart(<AppearanceSheet open onClose={() => {}} />)
  await perform(() => {
    find('English').click()
    find('中文').click()
  })
  await prepareLang('en')
  await perform(() => {})
  expect(currentLanguage()).toBe('zh')
})
