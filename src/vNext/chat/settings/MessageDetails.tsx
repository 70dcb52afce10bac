/*
 * Renders one switch for each message detail in `MESSAGE_META_OPTIONS`. The switches read and
 * write the appearance settings, so they bypass the conversation's form and its saver. An option
 * with an explanation gets a row built by hand; the others use the ready-made label row.
 */
import { useI18n } from '../../core/i18n/LanguageProvider'
import { MESSAGE_META_OPTIONS, type MessageMetaKey, useAppearance } from '../../shell/kit/theme/appearance'
import { RowLabel, Rows, Switch, TermHint } from '../../shell/kit/ui'
import { SettingBlock } from './SettingBlock'

/** What needs a word of explanation; the texts are text keys. */
const DETAIL_HINTS: Partial<Record<MessageMetaKey, string>> = {
  showTokens:
    'token 是 AI 计量文字的单位（约 1 个汉字 ≈ 1~2 token）。计费按 token 数算，这里显示每条消息用了多少。',
  showFirstTokenLatency: '从你点发送到 AI 吐出第一个字的等待时间。越短说明响应越快。',
}

/** What stands beside each message. */
export function MessageDetails() {
  const { t } = useI18n()
  const { meta, setMetaToggle } = useAppearance()
  return (
    <SettingBlock
      title={t('显示信息')}
      note={t('控制每条消息下方的小字与头像；只影响显示，不影响计费与记录')}
    >
      <Rows>
        {MESSAGE_META_OPTIONS.map(({ key, label }) => {
          // Undefined for an option without an explanation, which selects the plain row.
          const hint = DETAIL_HINTS[key]
          // Shared by both layouts. The explained row's label finds the switch by this id, for
          // example `qc-showTokens`, so the two must change together.
          const control = (
            <Switch id={`qc-${key}`} checked={meta[key]} onChange={on => setMetaToggle(key, on)} />
          )
          if (!hint) {
            return (
              <RowLabel key={key} end={control}>
                {t(label)}
              </RowLabel>
            )
          }
          // Inside the label the hint's button would take the switch's name.
          return (
            <div key={key} className="qc-row">
              <span className="qc-row-main">
                <label htmlFor={`qc-${key}`}>{t(label)}</label>
                <TermHint text={t(hint)} />
              </span>
              {control}
            </div>
          )
        })}
      </Rows>
    </SettingBlock>
  )
}
