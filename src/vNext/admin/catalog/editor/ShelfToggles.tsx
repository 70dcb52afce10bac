import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Checkbox } from '../../../shell/kit/ui'
import type { SideShelf } from '../rules/sideShelves'
import { MODEL_FIELDS } from './modelFields'

interface ToggleProps {
  readonly shelf: SideShelf
  readonly checked: boolean
  readonly onChange: (checked: boolean) => void
}

function useShelfTexts({ capName, where, priceName }: SideShelf) {
  const { t } = useI18n()
  return { cap: t(capName), where: t(where), priceName: t(priceName) }
}

interface KeepsChatToggleProps extends ToggleProps {
  /** It sold as a chat model before. */
  readonly wasChat: boolean
}

/** Whether a model of a media shelf sells as a chat model too. */
export function KeepsChatToggle({ shelf, checked, wasChat, onChange }: KeepsChatToggleProps) {
  const { t } = useI18n()
  const texts = useShelfTexts(shelf)
  return (
    <div className="qc-admin-field">
      <Checkbox checked={checked} onChange={onChange}>
        {t(MODEL_FIELDS.keepsChat.label)}
      </Checkbox>
      <p className="qc-hint">
        {checked
          ? t(
              '已勾：它既在{where}里，也留在聊天货架上。本次保存只写{priceName}，聊天价与上下文原样保留——要改聊天价请切到「按 token 用量」',
              texts,
            )
          : t('未勾：纯{cap}档，只出现在{where}里，不进聊天货架', texts)}
      </p>
      {checked && !wasChat && (
        <p className="qc-hint is-danger">
          {t(
            '这条原本不是对话模型：勾上后它会进聊天货架，但聊天价还没填（现按 ¥0/百万 显示）。保存后请切到「按 token 用量」补价，或取消勾选',
          )}
        </p>
      )}
    </div>
  )
}

/** Whether a model stays on the media shelf that it is on. */
export function SideCapabilityToggle({ shelf, checked, onChange }: ToggleProps) {
  const { t } = useI18n()
  const texts = useShelfTexts(shelf)
  return (
    <div className="qc-admin-field">
      <Checkbox checked={checked} onChange={onChange}>
        {t('提供{cap}能力', texts)}
      </Checkbox>
      {checked ? (
        <p className="qc-hint">
          {t('已勾：保存后它出现在{where}里，本次会写入这张表上的{priceName}', texts)}
        </p>
      ) : (
        <p className="qc-hint is-danger">
          {t(
            '未勾：保存后把它从{where}里摘下来。{priceName}留在库里不动（以后勾回来即用），这张表上的价格本次不写入',
            texts,
          )}
        </p>
      )}
    </div>
  )
}
