/*
 * Lets the user choose, preview and remove the background picture held by the composer's context.
 * The visible button clicks a hidden file input, whose change event hands the file to `pick`; the
 * preview and the remove button depend on `url`.
 */
import { type ChangeEvent, useRef } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button } from '../../shell/kit/ui'
import { useChatBackground } from '../composer/composerContext'
import { SettingBlock } from './SettingBlock'

/** The picture behind the messages. */
export function BackgroundSetting() {
  const { t } = useI18n()
  const { url, pick, remove } = useChatBackground()
  const input = useRef<HTMLInputElement>(null)
  const onPicked = ({ target }: ChangeEvent<HTMLInputElement>) => {
    // Taken before the input is emptied, since clearing its value clears the file list too.
    const file = target.files?.[0]
    // Emptied, so that the same file can be chosen again.
    target.value = ''
    // Without a file the present picture stays.
    if (file) void pick(file)
  }
  return (
    <SettingBlock
      title={t('背景图片')}
      note={t('仅保存在本机，只在此设备生效；消息区会自动加半透明蒙层保证可读')}
    >
      <div className="qc-setting-picture">
        {url && <img src={url} alt={t('当前背景图')} />}
        <input ref={input} type="file" accept="image/*" hidden onChange={onPicked} />
        <Button small onClick={() => input.current?.click()}>
          {t('选择图片')}
        </Button>
        {url && (
          <Button small variant="text-danger" onClick={remove}>
            {t('移除')}
          </Button>
        )}
      </div>
    </SettingBlock>
  )
}
