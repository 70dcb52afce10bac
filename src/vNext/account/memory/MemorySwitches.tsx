import type { MemorySettings } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/kit/data/useAction'
import { Rows, SwitchRow, useToast } from '../../shell/kit/ui'
import type { Memories } from './useMemories'

type Setting = keyof MemorySettings

/** Text keys: the name of each switch, what it does, and what is said once it has moved. */
const SWITCHES = {
  enabled: {
    label: '让栖川记住我',
    note: '关了就不带入记忆，也不再自动整理；已记的条目保留',
    on: '已开启：以后聊天会先看一眼记忆',
    off: '已关闭：聊天不再带入记忆，也不再自动整理',
  },
  auto: {
    label: '自动整理',
    note: '聊到一定长度时，栖川自己提炼值得记的信息；每天有次数上限',
    on: '已开启自动整理',
    off: '已关闭自动整理，只记你手动说「记住」的',
  },
} as const satisfies Record<Setting, Record<'label' | 'note' | 'on' | 'off', string>>

interface MemorySwitchesProps {
  readonly list: MemorySettings
  /** Nothing can be switched on then. */
  readonly isTeen: boolean
  readonly onChange: Memories['change']
}

export function MemorySwitches({ list, isTeen, onChange }: MemorySwitchesProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const save = useAction({
    send: ({ setting, on }: { setting: Setting; on: boolean }) => api.memories.setSettings({ [setting]: on }),
    onDone: (settings, { setting }) => {
      onChange(now => ({ ...now, ...settings }))
      toast(t(SWITCHES[setting][settings[setting] ? 'on' : 'off']))
    },
  })
  const isLocked = (setting: Setting) =>
    save.busy || (isTeen && !list[setting]) || (setting === 'auto' && !list.enabled)

  return (
    <Rows aria-label={t('开关')} role="group">
      {(['enabled', 'auto'] as const).map(setting => (
        <SwitchRow
          key={setting}
          className="qc-row"
          label={t(SWITCHES[setting].label)}
          note={t(SWITCHES[setting].note)}
          checked={list[setting]}
          disabled={isLocked(setting)}
          onChange={on => save.run({ setting, on })}
        />
      ))}
    </Rows>
  )
}
