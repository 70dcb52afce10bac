import { BookOpenText } from 'lucide-react'
import type { ReactNode } from 'react'
import type { RoleplayStatus } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { RoleModuleIcon, SegmentedControl } from '../../shell/kit/ui'
import { BackToChat } from './BackToChat'
import './plaque.css'
import type { RoleplaySpace } from './space'

const SPACES = [
  { value: 'scripts', name: '剧本馆', icon: <BookOpenText size={15} className="qc-icon" /> },
  { value: 'roles', name: '角色空间', icon: <RoleModuleIcon size={16} /> },
] as const satisfies readonly { value: RoleplaySpace; name: string; icon: ReactNode }[]

interface RoleplaySpaceHeaderProps {
  readonly gate: Pick<RoleplayStatus, 'scriptsEnabled'>
  readonly space: RoleplaySpace
  readonly onSpace: (space: RoleplaySpace) => void
  readonly actions?: ReactNode
}

/** The plaque over the door, and the way to the other hall. */
export function RoleplaySpaceHeader({ gate, space, onSpace, actions }: RoleplaySpaceHeaderProps) {
  const { t } = useI18n()
  const open = SPACES.filter(({ value }) => value === 'roles' || gate.scriptsEnabled)
  return (
    <>
      <header className="rp-plaque">
        <BackToChat />
        <h1>{t(space === 'scripts' ? '剧本馆' : '角色空间')}</h1>
        <span>{actions}</span>
        <p>{t('内容由 AI 生成，均为虚构')}</p>
      </header>
      <SegmentedControl
        kind="tabs"
        className="rp-spaces"
        label={t('空间切换')}
        options={open.map(({ value, name, icon }) => ({ value, label: t(name), icon }))}
        value={space}
        onChange={onSpace}
      />
    </>
  )
}
