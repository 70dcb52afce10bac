import { Brain, ChevronDown, Globe, SlidersHorizontal, Zap } from 'lucide-react'
import { type ComponentProps, type CSSProperties, useRef, useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatCompactCount } from '../../shell/kit/format'
import { classes, Menu, StatusDot } from '../../shell/kit/ui'
import { findActiveModel, isEditingImages } from '../rules/activeModel'
import { REASONING_EFFORT_OPTIONS, WEB_SEARCH_MODES } from '../rules/chatDefaults'
import { isChatClosed } from '../rules/conversationRules'
import { isContextWarning } from '../rules/tokenEstimate'
import { useChatPage } from '../state/chatPage'
import { useChat, useChatActions } from '../state/chatState'
import { useComposer, useComposerState } from './composerContext'
import { useContextEstimate } from './contextEstimate'

// The guided tours find the pills by their classes; the one for the thinking effort, which not every model
// has, by its purpose.
export function ToolPills() {
  const { t } = useI18n()
  const page = useChatPage()
  const isClosed = useChat(isChatClosed)
  const hasCommands = useChat(state => state.commands.length > 0)
  const canReason = useChat(state => findActiveModel(state)?.capabilities.includes('reasoning') ?? false)
  return (
    <div className="qc-composer-tools">
      <WebSearchPill disabled={isClosed} />
      {canReason && <EffortPill disabled={isClosed} />}
      {/* Nearly everybody has some: while they load, the others need not make room for them. */}
      {(hasCommands || isClosed) && (
        <ToolPill
          purpose="commands"
          className="qc-tool-pill-icon"
          aria-label={t('快捷指令')}
          title={t('快捷指令：点一下把常用话写进输入框')}
          disabled={isClosed}
          onClick={() => page.open('commands')}
        >
          <Zap size={17} className="qc-icon" />
        </ToolPill>
      )}
      <ToolPill
        purpose="settings"
        className="qc-tool-pill-icon"
        aria-label={t('对话设置')}
        title={t('对话设置')}
        disabled={isClosed}
        onClick={() => page.open('settings')}
      >
        <SlidersHorizontal size={17} className="qc-icon" />
      </ToolPill>
      <ContextPill disabled={isClosed} />
      <ModelPill disabled={isClosed} />
    </div>
  )
}

interface ToolPillProps extends ComponentProps<'button'> {
  readonly purpose: 'search' | 'effort' | 'commands' | 'settings' | 'context' | 'model'
}

function ToolPill({ purpose, className, ...rest }: ToolPillProps) {
  return (
    <button type="button" {...rest} data-purpose={purpose} className={classes('qc-tool-pill', className)} />
  )
}

function WebSearchPill({ disabled }: { disabled: boolean }) {
  const { t } = useI18n()
  const composer = useComposer()
  const mode = useComposerState(state => state.webSearch)
  const isMissing = useComposerState(state => state.searchClosed)
  const isImageEdit = useChat(isEditingImages)
  const [isOpen, setIsOpen] = useState(false)
  const pill = useRef<HTMLButtonElement>(null)
  const { short, name, title } = WEB_SEARCH_MODES.find(({ value }) => value === mode) ?? WEB_SEARCH_MODES[0]
  const isBlocked = disabled || isImageEdit || isMissing
  const reason = isMissing ? '联网搜索暂未开通' : isImageEdit ? '改图模式不可用联网搜索' : title
  return (
    <>
      <ToolPill
        ref={pill}
        purpose="search"
        className={classes('qc-websearch-pill', mode !== 'off' && 'is-on', mode === 'on' && 'is-forced')}
        aria-label={t(isMissing ? '联网搜索：暂未开通' : name)}
        title={t(reason)}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        disabled={isBlocked}
        onClick={() => setIsOpen(!isOpen)}
      >
        <Globe size={16} className="qc-icon" />
        {short && <span className="qc-tool-pill-text">{t(short)}</span>}
      </ToolPill>
      <Menu
        open={isOpen && !isBlocked}
        onClose={() => setIsOpen(false)}
        anchor={pill}
        label={t('联网搜索')}
        titled
        items={WEB_SEARCH_MODES.map(({ value, label, hint }) => ({
          label: t(label),
          title: t(hint),
          active: value === mode,
          onSelect: () => composer.setWebSearch(value),
        }))}
      />
    </>
  )
}

function EffortPill({ disabled }: { disabled: boolean }) {
  const { t } = useI18n()
  const { updateSettings } = useChatActions()
  const effort = useChat(state => state.settings.reasoningEffort)
  const [isOpen, setIsOpen] = useState(false)
  const pill = useRef<HTMLButtonElement>(null)
  const option = REASONING_EFFORT_OPTIONS.find(({ value }) => value === effort) ?? REASONING_EFFORT_OPTIONS[0]
  const name = t('思考程度：{level}', { level: t(option.label) })
  const isSet = effort !== 'default'
  return (
    <>
      <ToolPill
        ref={pill}
        purpose="effort"
        className={classes('qc-tool-pill-icon', isSet && 'is-on')}
        aria-label={name}
        title={name}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        disabled={disabled}
        onClick={() => setIsOpen(!isOpen)}
      >
        <Brain size={17} className="qc-icon" />
        {isSet && <span className="qc-tool-pill-text">{t(option.label)}</span>}
      </ToolPill>
      <Menu
        open={isOpen && !disabled}
        onClose={() => setIsOpen(false)}
        anchor={pill}
        label={t('思考程度')}
        titled
        items={REASONING_EFFORT_OPTIONS.map(({ value, label, dots }) => ({
          label: t(label),
          icon: <EffortDots count={dots} />,
          active: value === effort,
          onSelect: () => void updateSettings({ reasoningEffort: value === 'default' ? null : value }),
        }))}
      />
    </>
  )
}

function EffortDots({ count }: { count: number }) {
  return (
    <span className="qc-effort-dots" aria-hidden="true">
      {count > 0 && <i />}
      {count > 1 && <i />}
      {count > 2 && <i />}
    </span>
  )
}

function ContextPill({ disabled }: { disabled: boolean }) {
  const { t } = useI18n()
  const page = useChatPage()
  const { tokens, window } = useContextEstimate()
  const count = formatCompactCount(tokens)
  const name = t('上下文用量约 {n} token，点按查看明细', { n: count })
  const share = window > 0 ? Math.min(100, (tokens / window) * 100) : 0
  return (
    <ToolPill
      purpose="context"
      className={classes('qc-tool-pill-ctx', isContextWarning(tokens, window) && 'is-warn')}
      aria-label={name}
      title={name}
      disabled={disabled}
      onClick={() => page.open('context')}
    >
      <i className="qc-ring" style={{ '--p': `${share}%` } as CSSProperties} />
      {count}
    </ToolPill>
  )
}

function ModelPill({ disabled }: { disabled: boolean }) {
  const { t } = useI18n()
  const page = useChatPage()
  const model = useChat(findActiveModel)
  return (
    <ToolPill
      purpose="model"
      className="qc-tool-pill-model"
      aria-label={model ? t('当前模型 {name}，点按切换', { name: model.displayName }) : undefined}
      disabled={disabled}
      onClick={() => page.open('models')}
    >
      {model && <StatusDot status={model.status} />}
      <span className="qc-ellipsis">{model?.displayName ?? t('选择模型')}</span>
      <ChevronDown size={14} className="qc-icon" />
    </ToolPill>
  )
}
