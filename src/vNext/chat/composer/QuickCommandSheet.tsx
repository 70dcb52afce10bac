import { ArrowLeft, Settings2 } from 'lucide-react'
import { type KeyboardEvent, useState } from 'react'
import type { Preset } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, Chip, Field, isComposing, Sheet, TextInput } from '../../shell/kit/ui'
import './quickCommandSheet.css'
import { presetText } from '../rules/presetText'
import { fillTemplate, type TemplateValues, templateValue, templateVariables } from '../rules/quickCommands'

export interface QuickCommandSheetProps {
  readonly open: boolean
  /** "insert" writes into the composer, "apply" sends about one message. */
  readonly mode: 'insert' | 'apply'
  readonly commands: readonly Preset[]
  readonly onClose: () => void
  readonly onPick: (command: Preset, values: TemplateValues) => void
  readonly onManage?: (() => void) | undefined
  /** Its form opens at once. */
  readonly initialCommand?: Preset | null | undefined
}

interface Choice {
  readonly command: Preset | null
  readonly values: TemplateValues
}

const NOTHING_CHOSEN: Choice = { command: null, values: {} }

export function QuickCommandSheet(props: QuickCommandSheetProps) {
  const { open, mode, commands, onClose, onPick, onManage, initialCommand = null } = props
  const { t } = useI18n()
  const [{ command, values }, setChoice] = useState(NOTHING_CHOSEN)
  const [opening, setOpening] = useState<{ open: boolean; command: Preset | null }>()
  if (opening?.open !== open || opening.command !== initialCommand) {
    setOpening({ open, command: initialCommand })
    // A sheet that closes leaves as it was.
    if (open) setChoice({ command: initialCommand, values: {} })
  }

  const isApply = mode === 'apply'
  const choose = (picked: Preset) => {
    if (templateVariables(picked.body).length === 0) onPick(picked, {})
    else setChoice({ command: picked, values: {} })
  }
  const footnote = isApply
    ? '选一条，栖川会把这条消息按指令处理后回答'
    : '点一条，常用话就写进输入框，接着粘贴或补充内容再发送'
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t(isApply ? '对这条消息…' : '快捷指令')}
      footnote={!command && t(footnote)}
    >
      {command ? (
        <CommandForm
          command={command}
          values={values}
          confirmText={t(isApply ? '发送' : '写进输入框')}
          onChange={next => setChoice({ command, values: next })}
          onBack={() => setChoice(NOTHING_CHOSEN)}
          onConfirm={() => onPick(command, values)}
        />
      ) : (
        <div className="qc-commands" role="menu" aria-label={t('快捷指令')}>
          {commands.map(preset => (
            <button key={preset.id} type="button" role="menuitem" onClick={() => choose(preset)}>
              <b>
                {presetText(preset, preset.name)}
                {!preset.official && <Chip tone="neutral">{t('我的')}</Chip>}
              </b>
              {preset.intro && <small>{presetText(preset, preset.intro)}</small>}
            </button>
          ))}
          {onManage && (
            <button type="button" role="menuitem" className="is-manage" onClick={onManage}>
              <Settings2 size={17} className="qc-icon" />
              {t('管理与自建指令')}
            </button>
          )}
        </div>
      )}
    </Sheet>
  )
}

interface CommandFormProps {
  readonly command: Preset
  readonly values: TemplateValues
  readonly confirmText: string
  readonly onChange: (values: TemplateValues) => void
  readonly onBack: () => void
  readonly onConfirm: () => void
}

function CommandForm({ command, values, confirmText, onChange, onBack, onConfirm }: CommandFormProps) {
  const { t } = useI18n()
  const names = templateVariables(command.body)
  const isComplete = names.every(name => templateValue(values, name).trim())
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || isComposing(event)) return
    event.preventDefault()
    if (isComplete) onConfirm()
  }
  return (
    <div className="qc-command-form">
      <p className="qc-command-preview" aria-live="polite">
        {fillTemplate(command.body, values)}
      </p>
      {names.map((name, index) => (
        <Field key={name} label={name}>
          <TextInput
            autoFocus={index === 0}
            value={templateValue(values, name)}
            onChange={value => onChange({ ...values, [name]: value })}
            onKeyDown={onKeyDown}
          />
        </Field>
      ))}
      <div className="qc-command-actions">
        <Button onClick={onBack}>
          <ArrowLeft size={16} className="qc-icon" />
          {t('返回')}
        </Button>
        <Button variant="primary" disabled={!isComplete} onClick={onConfirm}>
          {confirmText}
        </Button>
      </div>
    </div>
  )
}
