import { useState } from 'react'
import { demoUser } from '../../../core/demo/session'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import {
  AppLogo,
  Avatar,
  Button,
  GenerationProgress,
  ImageModuleIcon,
  NewChatIcon,
  RefreshingBadge,
  RoleModuleIcon,
  Spinner,
  SplashScreen,
  SpotlightDot,
  StatusDot,
  VideoModuleIcon,
  XuanxueModuleIcon,
} from '../../kit/ui'
import { Line, Tile } from './Tile'

const MODEL_STATUSES = ['available', 'degraded', 'maintenance', 'offline'] as const
const startedAt = Date.now() - 18_000

export function Marks() {
  const { t } = useI18n()
  const [isSplashing, setIsSplashing] = useState(false)
  return (
    <Tile title="StatusDot · Avatar · AppLogo · icons · GenerationProgress">
      <Line>
        {MODEL_STATUSES.map(status => (
          <StatusDot key={status} status={status} />
        ))}
        <SpotlightDot feature="memory" />
        <span className="qc-live" />
        <Spinner />
        <Spinner size={24} />
        <RefreshingBadge />
      </Line>
      <Line>
        {['initial', 'gold', 'night', 'paper'].map(value => (
          <Avatar key={value} avatar={{ kind: 'preset', value }} fallback={demoUser.displayName} />
        ))}
        <Avatar avatar={{ kind: 'emoji', value: '🐳' }} />
        <Avatar avatar={{ kind: 'preset', value: 'night' }} ai />
        <Avatar avatar={{ kind: 'preset', value: 'jiyan' }} ai />
        <AppLogo size={44} />
      </Line>
      <Line>
        <ImageModuleIcon />
        <VideoModuleIcon />
        <RoleModuleIcon />
        <XuanxueModuleIcon />
        <NewChatIcon />
        <Button small variant="text" onClick={() => setIsSplashing(true)}>
          SplashScreen
        </Button>
      </Line>
      <GenerationProgress
        startedAtMs={startedAt}
        typicalSeconds={60}
        stages={[{ until: 600, label: t('正在作画…') }]}
      />
      <GenerationProgress startedAtMs={startedAt} typicalSeconds={60} stages={[]} realPercent={46} />
      {isSplashing && <SplashScreen onDone={() => setIsSplashing(false)} />}
    </Tile>
  )
}
