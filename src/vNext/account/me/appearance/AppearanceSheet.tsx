import { useRef, useState } from 'react'
import { readWorkbenchLayout, writeWorkbenchLayout } from '../../../chat/workbenchLayout'
import { toApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { LANGUAGE_OPTIONS, type Language } from '../../../core/i18n/language'
import { prepareLang } from '../../../core/i18n/translate'
import { CHAT_MODE_OPTIONS, FONT_SCALE_OPTIONS, useAppearance } from '../../../shell/kit/theme/appearance'
import { applyThemeMode, THEME_OPTIONS, useTheme, withViewTransition } from '../../../shell/kit/theme/theme'
import { SegmentedControl, Sheet, Tiles, useToast } from '../../../shell/kit/ui'
import { AvatarSettings } from './AvatarSettings'
import { ChatModePicture, ThemePicture } from './pictures'
import { SettingsGroup } from './SettingsGroup'
import './appearance.css'

interface AppearanceSheetProps {
  readonly open: boolean
  readonly onClose: () => void
}

/** All choices take effect at once and stay on this device. */
export function AppearanceSheet({ open, onClose }: AppearanceSheetProps) {
  const { t } = useI18n()
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('外观设置')}
      footnote={t('以上设置仅保存在本机，只在此设备生效')}
    >
      <ThemeSetting />
      <LanguageSetting />
      <FontSetting />
      <ChatModeSetting />
      <AvatarSettings />
      <LayoutSetting />
    </Sheet>
  )
}

function ThemeSetting() {
  const { t } = useI18n()
  const { mode, setMode } = useTheme()
  return (
    <SettingsGroup title={t('主题')}>
      <Tiles
        label={t('界面主题')}
        columns={4}
        options={THEME_OPTIONS.map(({ id, label }) => ({
          value: id,
          label: (
            <>
              <ThemePicture mode={id} />
              <span>{t(label)}</span>
            </>
          ),
        }))}
        value={mode}
        onChange={next => applyThemeMode(next, setMode)}
      />
    </SettingsGroup>
  )
}

function LanguageSetting() {
  const { t, lang, setLang } = useI18n()
  const toast = useToast()
  const chosen = useRef(lang)
  const change = async (next: Language) => {
    chosen.current = next
    try {
      // First the texts: while a view transition waits, the whole page stands still.
      await prepareLang(next)
      if (chosen.current === next) withViewTransition(() => setLang(next))
    } catch (error) {
      toast(toApiError(error).message)
    }
  }
  return (
    <SettingsGroup title={t('common.language')}>
      <SegmentedControl
        block
        label={t('common.language')}
        options={LANGUAGE_OPTIONS}
        value={lang}
        onChange={next => void change(next)}
      />
    </SettingsGroup>
  )
}

function FontSetting() {
  const { t } = useI18n()
  const { fontScale, setFontScale } = useAppearance()
  return (
    <SettingsGroup
      title={t('字号')}
      hint={t('调整聊天消息的文字大小。选「大」或「特大」对眼睛更友好；选「小」可以在屏幕上看到更多内容。')}
    >
      <SegmentedControl
        block
        label={t('字号')}
        options={FONT_SCALE_OPTIONS.map(({ value, label }) => ({ value, label: t(label) }))}
        value={fontScale}
        onChange={setFontScale}
      />
      <p className="qc-font-preview">{t('字号预览：同一个账号与余额，随时切换不同模型。')}</p>
    </SettingsGroup>
  )
}

function ChatModeSetting() {
  const { t } = useI18n()
  const { chatMode, setChatMode } = useAppearance()
  const hint = CHAT_MODE_OPTIONS.find(({ value }) => value === chatMode)?.hint
  return (
    <SettingsGroup
      title={t('聊天模式')}
      hint={t(
        '控制消息气泡的外观：「简约气泡」最干净；「经典对话」左右双侧头像，像微信；「文档阅读」去掉气泡通栏显示，适合看长回答。',
      )}
    >
      <Tiles
        label={t('聊天模式')}
        columns={3}
        options={CHAT_MODE_OPTIONS.map(({ value, label }) => ({
          value,
          label: (
            <>
              <ChatModePicture mode={value} />
              <span>{t(label)}</span>
            </>
          ),
        }))}
        value={chatMode}
        onChange={setChatMode}
      />
      {hint && <p className="qc-hint">{t(hint)}</p>}
    </SettingsGroup>
  )
}

function LayoutSetting() {
  const { t } = useI18n()
  const [layout, setLayout] = useState(readWorkbenchLayout)
  return (
    <SettingsGroup
      title={t('界面排布')}
      hint={t(
        '会话列表的排布：「工作台」把图片、视频、角色、玄学四个入口放在列表顶部，会话按时间分组，平板和电脑宽窗口还会换上双栏工作台；「经典」保持旧版排布。',
      )}
    >
      <SegmentedControl
        block
        label={t('界面排布')}
        options={[
          { value: 'workbench', label: t('工作台') },
          { value: 'classic', label: t('经典') },
        ]}
        value={layout}
        onChange={next => {
          setLayout(next)
          writeWorkbenchLayout(next)
        }}
      />
    </SettingsGroup>
  )
}
