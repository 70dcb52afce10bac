import { Lock } from 'lucide-react'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../../shell/kit/data/useAsyncResource'
import { Card, Loaded, Skeleton } from '../../../../shell/kit/ui'
import './configBoard.css'
import { RoleplayFuseSettings } from './RoleplayFuseSettings'
import { RoleplayModelWhitelist } from './RoleplayModelWhitelist'
import { RoleplayVoicePrice } from './RoleplayVoicePrice'

const HARD_BLOCKS = [
  '露骨性描写 —— 硬拦词库 block 档，模块内命中即拒',
  '涉未成年人 —— 硬拦词库 block 档，模块内命中即拒',
  '违法内容 —— 硬拦词库 block 档，模块内命中即拒',
] as const

export function RoleplayConfigBoard() {
  const api = useApi()
  // Without the old data a failed reading would take away what is being typed.
  const read = useAsyncResource(() => api.admin.roleplaySettings(), [api], { keepDataOnError: true })
  return (
    <Loaded state={read} skeleton={<Skeleton height={320} radius={16} />}>
      {settings => (
        <div className="qc-rp-config">
          <RoleplayVoicePrice settings={settings} onSaved={read.reload} />
          <RoleplayModelWhitelist settings={settings} onSaved={read.reload} />
          <RoleplayFuseSettings settings={settings} onSaved={read.reload} />
          <HardBlocks />
        </div>
      )}
    </Loaded>
  )
}

function HardBlocks() {
  const { t } = useI18n()
  return (
    <Card
      className="qc-rp-locked"
      title={
        <>
          <Lock size={15} className="qc-icon" />
          {t('内容硬拦（代码层锁死，此处只读）')}
        </>
      }
    >
      <ul>
        {HARD_BLOCKS.map(text => (
          <li key={text}>{t(text)}</li>
        ))}
      </ul>
      <p className="qc-hint">
        {t(
          '角色扮演模块在「内容监控 → 拦截设置」里恒为强制拦截（hardBlockModules 锁死 roleplay），普通聊天「只留痕」的总开关不受影响。恋爱、暧昧等剧情氛围（flag 档）只留痕不拦——2026-08-25 拍板口径。词条增删去「内容监控」页词库编辑。',
        )}
      </p>
    </Card>
  )
}
