/*
 * Renders the settings that shape an answer: the context limit, two numeric sliders and the
 * streaming switch. Current values come from the chat store. A slider keeps its dragged position
 * in local state and hands the value to the form's saver on release, whereas the switch updates
 * the form directly. Once a slider has been moved, its local position takes precedence over the
 * store for as long as the component stays mounted.
 */
import { useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { fixed } from '../../shell/kit/format'
import { Slider, Switch } from '../../shell/kit/ui'
import { type ChatSettings, useChat } from '../state/chatState'
import { SettingBlock } from './SettingBlock'
import type { ConversationForm } from './useConversationForm'

/** The right end of the context slider: all messages travel. */
const CONTEXT_SLIDER_ALL = 51

/** How answers are made during this visit. */
export function AnswerSettings({ form }: { form: ConversationForm }) {
  const { t } = useI18n()
  const streamEnabled = useChat(state => state.settings.streamEnabled)
  return (
    <>
      <ContextLimitSetting form={form} />
      <SliderSetting
        form={form}
        field="temperature"
        title={t('创造力')}
        hint={t(
          '控制 AI 回答的发挥程度：调低回答更严谨稳定（适合查资料、写代码），调高更有想象力（适合写文案、头脑风暴）。一般不用动。',
        )}
        range={{ min: 0, max: 2, step: 0.1 }}
        digits={1}
        ends={[t('严谨'), t('随机有趣')]}
      />
      <SliderSetting
        form={form}
        field="topP"
        title={t('回复多样性')}
        hint={t(
          '控制 AI 用词的丰富程度：调低用词集中、每次回答更相似；调高用词更多样。和「创造力」配合使用，一般保持默认即可。',
        )}
        range={{ min: 0.05, max: 1, step: 0.05 }}
        digits={2}
        ends={[t('集中可预测'), t('多样有创意')]}
      />
      <SettingBlock
        title={t('流式输出')}
        hint={t(
          '开着：AI 一边想一边把字打出来（像打字机）；关掉：等全部写完一次性显示。网络不稳时关掉可能更顺眼。',
        )}
        note={t('关闭后回答生成完毕一次性显示')}
        control={
          <Switch
            label={t('流式输出')}
            checked={streamEnabled}
            onChange={on => void form.update({ streamEnabled: on })}
          />
        }
      />
    </>
  )
}

function ContextLimitSetting({ form }: { form: ConversationForm }) {
  const { t } = useI18n()
  // Stored as 0 when there is no limit, although the slider shows that state at its right end.
  const stored = useChat(state => state.settings.contextLimit)
  const [moved, setMoved] = useState<number | null>(null)
  // The `||` is needed because a stored 0 must become 51, while `??` lets through any position
  // that was dragged. A stored 20 stays 20.
  const position = moved ?? (stored || CONTEXT_SLIDER_ALL)
  // The way back to the stored scale: position 51 becomes 0, position 50 stays 50. The largest
  // finite limit is therefore 50.
  const limit = position === CONTEXT_SLIDER_ALL ? 0 : position
  const valueText = limit === 0 ? t('不限') : t('{n} 条', { n: limit })
  return (
    <SettingBlock
      title={t('上下文条数上限')}
      hint={t(
        '「上下文」= AI 回答时能看到的之前的聊天记录。条数越多 AI 记得越全，但费用也越高（发送的内容按量计费）。不确定就选「不限」。',
      )}
      value={valueText}
      note={t('每次发送随请求携带的最近消息条数；最右为不限（推荐）')}
    >
      <Slider
        label={t('上下文条数上限')}
        valueText={valueText}
        value={position}
        min={2}
        max={CONTEXT_SLIDER_ALL}
        step={1}
        onChange={setMoved}
        onRelease={() =>
          form.saver.save('contextLimit', limit, () => form.update({ contextLimit: limit }), { quiet: true })
        }
      />
    </SettingBlock>
  )
}

interface SliderSettingProps {
  readonly form: ConversationForm
  /**
   * The same name selects the stored value, marks the field in the saver and becomes the key of
   * the update.
   */
  readonly field: keyof Pick<ChatSettings, 'temperature' | 'topP'>
  readonly title: string
  readonly hint: string
  readonly range: SliderRange
  /**
   * Has to fit the step: 0.05 needs two digits, or neighbouring positions such as 0.85 and 0.90
   * could read alike.
   */
  readonly digits: number
  /** What the two ends mean. */
  readonly ends: readonly [string, string]
}

function SliderSetting({ form, field, title, hint, range, digits, ends }: SliderSettingProps) {
  const stored = useChat(state => state.settings[field])
  const [moved, setMoved] = useState<number | null>(null)
  // Goes to the slider and the saver as a number; the formatted text is for display.
  const value = moved ?? stored
  const text = fixed(value, digits)
  return (
    <SettingBlock title={title} hint={hint} value={text}>
      <Slider
        label={title}
        valueText={text}
        value={value}
        {...range}
        onChange={setMoved}
        onRelease={() =>
          form.saver.save(field, value, () => form.update({ [field]: value }), { quiet: true })
        }
      />
      <p className="qc-setting-ends" aria-hidden="true">
        <span>{ends[0]}</span>
        <span>{ends[1]}</span>
      </p>
    </SettingBlock>
  )
}

interface SliderRange {
  readonly min: number
  readonly max: number
  readonly step: number
}
