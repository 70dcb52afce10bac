import { ImagePlus } from 'lucide-react'
import { type ChangeEvent, useRef, useState } from 'react'
import { useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { AI_AVATAR_PRESETS, USER_AVATAR_PRESETS, useAppearance } from '../../../shell/kit/theme/appearance'
import { Avatar, useToast } from '../../../shell/kit/ui'
import { AvatarChoices } from './AvatarChoices'
import { cropAvatarToDataUrl } from './cropAvatar'
import { SettingsGroup } from './SettingsGroup'

/** One emoji picker at a time. */
type Picker = 'user' | 'ai' | null

export function AvatarSettings() {
  const { t } = useI18n()
  const { userAvatar, setUserAvatar, aiAvatar, setAiAvatar } = useAppearance()
  const fallback = useSession().user?.displayName
  const [picker, setPicker] = useState<Picker>(null)
  const pickerOf = (whose: Picker) => ({
    isPicking: picker === whose,
    onPicking: (isPicking: boolean) => setPicker(isPicking ? whose : null),
  })
  return (
    <>
      <SettingsGroup title={t('我的头像')}>
        <AvatarChoices
          label={t('我的头像')}
          presets={USER_AVATAR_PRESETS.map(id => ({ id, label: t('预设头像 {name}', { name: id }) }))}
          emoji={{ label: t('表情头像'), otherwise: '😊' }}
          draw={avatar => <Avatar avatar={avatar} size={44} fallback={fallback} />}
          value={userAvatar}
          onChange={setUserAvatar}
          {...pickerOf('user')}
        >
          {userAvatar.kind === 'image' && (
            <span className="is-selected" role="img" aria-label={t('当前本地图片头像')}>
              <Avatar avatar={userAvatar} size={44} />
            </span>
          )}
          <PhotoButton onPhoto={value => setUserAvatar({ kind: 'image', value })} />
        </AvatarChoices>
      </SettingsGroup>
      <SettingsGroup title={t('AI 头像')}>
        <AvatarChoices
          label={t('AI 头像')}
          presets={AI_AVATAR_PRESETS.map(id => ({ id, label: t('AI 预设头像 {name}', { name: id }) }))}
          emoji={{ label: t('AI 表情头像'), otherwise: '🤖' }}
          draw={avatar => <Avatar ai avatar={avatar} size={44} />}
          value={aiAvatar}
          onChange={setAiAvatar}
          {...pickerOf('ai')}
        />
      </SettingsGroup>
    </>
  )
}

function PhotoButton({ onPhoto }: { readonly onPhoto: (dataUrl: string) => void }) {
  const { t } = useI18n()
  const toast = useToast()
  const input = useRef<HTMLInputElement>(null)

  const onChange = async ({ target }: ChangeEvent<HTMLInputElement>) => {
    const file = target.files?.[0]
    // Otherwise the browser would not tell when the same file is picked again.
    target.value = ''
    if (!file) return
    try {
      onPhoto(await cropAvatarToDataUrl(file))
    } catch (error) {
      toast((error instanceof Error && error.message) || t('图片处理失败，请重试'))
    }
  }
  return (
    <>
      <button
        type="button"
        className="is-add"
        aria-label={t('从相册选择头像')}
        title={t('从相册选择头像')}
        onClick={() => input.current?.click()}
      >
        <ImagePlus size={18} className="qc-icon" />
      </button>
      <input ref={input} type="file" accept="image/*" hidden onChange={onChange} />
    </>
  )
}
