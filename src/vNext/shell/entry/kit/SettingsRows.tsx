import { Layers2, Pencil, ShieldCheck, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { RowButton, RowLabel, RowLink, Rows, SpotlightDot, Switch, SwitchRow } from '../../kit/ui'

export function SettingsRows() {
  const { t } = useI18n()
  const [isOn, setIsOn] = useState(true)
  return (
    <Rows>
      <RowLink icon={<ShieldCheck size={19} className="qc-icon" />} href="#/me" end={t('登录设备')}>
        {t('账号与安全')}
      </RowLink>
      <RowButton icon={<Pencil size={19} className="qc-icon" />} onClick={() => {}}>
        {t('记忆')}
        <SpotlightDot feature="memory" />
      </RowButton>
      <RowLabel
        icon={<Layers2 size={19} className="qc-icon" />}
        end={<Switch checked={isOn} onChange={setIsOn} />}
      >
        {t('联网搜索')}
      </RowLabel>
      <SwitchRow
        className="qc-row"
        label={t('自动整理')}
        note={t('聊到一定长度时，栖川自己提炼值得记的信息；每天有次数上限')}
        checked={isOn}
        onChange={setIsOn}
      />
      <RowButton icon={<Trash2 size={19} className="qc-icon" />} danger onClick={() => {}}>
        {t('删除')}
      </RowButton>
    </Rows>
  )
}
