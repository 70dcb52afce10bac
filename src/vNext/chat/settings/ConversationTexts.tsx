/*
 * Edits what is kept with the conversation: its title, its instruction and, for roleplay, memory
 * and reply length. Local edits lie over the stored values, so the fields respond before anything
 * is saved. Title changes wait in the saver until the typing rests, whereas a chosen reply length
 * is sent at once. A memory draft from the AI takes the same path as typed text.
 */
import { useState } from 'react'
import type { RoleplayReplyLength } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/kit/data/useAction'
import { BusyButton, SegmentedControl, TextArea, TextInput } from '../../shell/kit/ui'
import { useChat, useChatActions } from '../state/chatState'
import { SettingBlock } from './SettingBlock'
import type { ConversationForm } from './useConversationForm'
import { useStoredText } from './useStoredText'

const TITLE_MAX = 120
/**
 * Shared by the instruction and the memory, as the input limit and as the right side of their
 * counters.
 */
const TEXT_MAX = 2000

/** What is stored with the conversation: its name, its instruction and, of a story, memory and length. */
export function ConversationTexts({ form }: { form: ConversationForm }) {
  const isRoleplay = useChat(state => state.conversation?.kind === 'roleplay')
  return (
    <>
      <TitleSetting form={form} />
      <InstructionSetting form={form} />
      {isRoleplay && <MemorySetting form={form} />}
      {isRoleplay && <ReplyLengthSetting form={form} />}
    </>
  )
}

function TitleSetting({ form }: { form: ConversationForm }) {
  const { t } = useI18n()
  // Undefined when there is no conversation, which disables the input. An empty title is a
  // different case and can be edited.
  const title = useChat(state => state.conversation?.title)
  // Null means untouched. An emptied field holds '' instead, which `??` keeps, so the stored title
  // does not spring back while the user retypes it.
  const [typed, setTyped] = useState<string | null>(null)
  const change = (text: string) => {
    // Trimmed for saving only: "My trip " stays in the field as typed, so that another word can
    // follow, and "My trip" is what gets stored.
    const name = text.trim()
    setTyped(text)
    // A blank name is not saved. It also has to withdraw the name scheduled before it, or the
    // timer would still store that one.
    if (name) form.saver.saveSoon('title', name, () => form.rename(name))
    else form.saver.forget('title')
  }
  return (
    <SettingBlock title={t('对话名称')}>
      <TextInput
        value={typed ?? title ?? ''}
        onChange={change}
        maxLength={TITLE_MAX}
        disabled={title === undefined}
        placeholder={t(title === undefined ? '发出第一条消息后可修改名称' : '输入对话名称')}
        aria-label={t('对话名称')}
      />
    </SettingBlock>
  )
}

function InstructionSetting({ form }: { form: ConversationForm }) {
  const { t } = useI18n()
  const stored = useChat(state => state.settings.systemPrompt)
  const [text, change] = useStoredText(form, 'systemPrompt', stored)
  return (
    <SettingBlock
      title={t('角色设定')}
      hint={t(
        '给 AI 派一个身份，比如「你是一位耐心的英语老师」「你是资深律师」。设定后整个对话里 AI 都会带着这个身份回答。',
      )}
      value={`${text.length}/${TEXT_MAX}`}
      note={t('以系统身份注入对话开头，对后续每条消息生效')}
    >
      <TextArea
        value={text}
        onChange={change}
        maxLength={TEXT_MAX}
        placeholder={t('例如：你是一位耐心的中文老师')}
        aria-label={t('角色设定')}
      />
    </SettingBlock>
  )
}

function MemorySetting({ form }: { form: ConversationForm }) {
  const { t } = useI18n()
  // A conversation without a memory gives an empty text, so the counter starts at 0.
  const stored = useChat(state => state.conversation?.roleplayMemory ?? '')
  const { memoryDraft } = useChatActions()
  const [text, change] = useStoredText(form, 'roleplayMemory', stored)
  // The draft replaces the whole text through `change`, just as typing would. A null result leaves
  // the present text alone.
  const draft = useAction({
    send: memoryDraft,
    // Not once the sheet is gone, where nobody would read it: the old memory stays.
    onDone: drafted => drafted !== null && change(drafted),
  })
  return (
    <SettingBlock
      title={t('长期记忆')}
      hint={t(
        '冒险里已经确定的事实（关系、约定、持有物）。写在这里的内容 AI 会一直记住，不受对话长度影响。可以让 AI 先整理草稿，你改完保存。',
      )}
      value={`${text.length}/${TEXT_MAX}`}
      note={t('AI 起草、你定稿：整理会按正常对话计费，保存后长期生效')}
    >
      <TextArea
        rows={4}
        value={text}
        onChange={change}
        maxLength={TEXT_MAX}
        placeholder={t('例如：阿岚欠先生三个故事，约定雨夜来还')}
        aria-label={t('长期记忆')}
      />
      <BusyButton small busy={draft.busy} busyText={t('正在整理…')} onClick={() => draft.run()}>
        {t('AI 帮我整理')}
      </BusyButton>
    </SettingBlock>
  )
}

/** The labels are text keys. */
const REPLY_LENGTHS = [
  { value: 'short', label: '简短' },
  { value: 'standard', label: '标准' },
  { value: 'long', label: '长篇' },
] as const satisfies readonly { value: RoleplayReplyLength; label: string }[]

function ReplyLengthSetting({ form }: { form: ConversationForm }) {
  const { t } = useI18n()
  // A missing length reads as "standard", the counterpart of the null that is sent for it below.
  const stored = useChat(state => state.conversation?.roleplayReplyLength ?? 'standard')
  const [chosen, setChosen] = useState<RoleplayReplyLength | null>(null)
  const choose = (length: RoleplayReplyLength) => {
    // Shown immediately, without waiting for the save.
    setChosen(length)
    // The saver compares the chosen name, but the update carries null for "standard"; "long"
    // travels as "long". Without the `quiet` option a successful save is announced, unlike that of
    // the sliders.
    form.saver.save('roleplayReplyLength', length, () =>
      form.update({ roleplayReplyLength: length === 'standard' ? null : length }),
    )
  }
  return (
    <SettingBlock
      title={t('回复长度')}
      hint={t(
        '管角色每段话说多长：简短像日常发消息，标准是角色本来的节奏，长篇是 400 字以上、分段展开的小说式描写。切换马上生效，只影响之后的回复。',
      )}
      note={t('简短像贴身闲聊，长篇更沉浸也会多耗一些额度')}
    >
      <SegmentedControl
        block
        label={t('回复长度')}
        options={REPLY_LENGTHS.map(({ value, label }) => ({ value, label: t(label) }))}
        value={chosen ?? stored}
        onChange={choose}
      />
    </SettingBlock>
  )
}
