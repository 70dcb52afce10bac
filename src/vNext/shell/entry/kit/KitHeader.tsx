/*
 * Provides the head of the kit: a banner with the name, and a row of controls for theme, font size
 * and language. The banner only displays; the controls work on what the appearance and language
 * hooks supply.
 */
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { LANGUAGE_OPTIONS } from '../../../core/i18n/language'
import { FONT_SCALE_OPTIONS, useAppearance } from '../../kit/theme/appearance'
import { ThemeSwitch } from '../../kit/theme/ThemeSwitch'
import { AppGlyph, River, SegmentedControl } from '../../kit/ui'

export function KitTop() {
  const { t } = useI18n()
  return (
    <header className="kit-top">
      <River x="86%" />
      <AppGlyph size={52} dot="gold" />
      <div>
        <h1>{t('栖川')} · UI kit</h1>
        <p>{t('一个账号，装下你需要的所有模型')}</p>
      </div>
    </header>
  )
}

export function KitSettings() {
  const { t, lang, setLang } = useI18n()
  // Unlike the size sample in `Choices`, this is no local state: a choice goes to the setter of
  // the appearance hook, as a language goes to `setLang`.
  const { fontScale, setFontScale } = useAppearance()
  return (
    <div className="kit-settings">
      <ThemeSwitch />
      <SegmentedControl
        label={t('字号')}
        options={FONT_SCALE_OPTIONS.map(({ value, label }) => ({ value, label: t(label) }))}
        value={fontScale}
        onChange={setFontScale}
      />
      <SegmentedControl
        label={t('common.language')}
        options={LANGUAGE_OPTIONS}
        value={lang}
        onChange={setLang}
      />
    </div>
  )
}
