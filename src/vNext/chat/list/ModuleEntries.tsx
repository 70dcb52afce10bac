import type { FunctionComponent } from 'react'
import { type ChatModuleOrigin, setChatModuleOrigin } from '../../core/flags/handoffs'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useRoleplayEnabled } from '../../roleplay/roleplayEnabled'
import type { SpotlightFeature } from '../../shell/kit/guides/marks'
import { isVideoGenerationModel } from '../../shell/kit/models'
import { routeHref } from '../../shell/kit/routing/route'
import {
  Button,
  buttonClass,
  classes,
  ImageModuleIcon,
  NewChatIcon,
  RoleModuleIcon,
  SpotlightDot,
  VideoModuleIcon,
  XuanxueModuleIcon,
} from '../../shell/kit/ui'
import { useChat } from '../state/chatState'
import './moduleEntries.css'

interface ModuleEntry {
  readonly path: string
  readonly action: string
  readonly title: string
  readonly subtitle: string
  readonly Icon: FunctionComponent<{ size?: number }>
  readonly needs?: 'videoModels' | 'roleplay'
  readonly spotlight?: SpotlightFeature
}

/** The texts are text keys. */
const MODULE_ENTRIES: readonly ModuleEntry[] = [
  { path: '/images', action: '生成图片', title: '图片', subtitle: '妙笔生画', Icon: ImageModuleIcon },
  {
    path: '/videos',
    action: '生成视频',
    title: '视频',
    subtitle: '光影成片',
    Icon: VideoModuleIcon,
    needs: 'videoModels',
    spotlight: 'video-factory',
  },
  {
    path: '/roles',
    action: '角色',
    title: '角色',
    subtitle: '入戏酒馆',
    Icon: RoleModuleIcon,
    needs: 'roleplay',
    spotlight: 'roleplay',
  },
  {
    path: '/xuanxue',
    action: '玄学',
    title: '玄学',
    subtitle: '观星问卦',
    Icon: XuanxueModuleIcon,
    needs: 'roleplay',
    spotlight: 'xuanxue',
  },
]

function useModuleEntries(): readonly ModuleEntry[] {
  const videoModels = useChat(state => state.models.some(isVideoGenerationModel))
  const roleplay = useRoleplayEnabled()
  const isThere = { videoModels, roleplay }
  return MODULE_ENTRIES.filter(({ needs }) => !needs || isThere[needs])
}

interface ModulesProps {
  readonly origin: ChatModuleOrigin
  readonly onFollow?: (() => void) | undefined
}

/** The product's other halls, as cards. The guided tours find those of the conversation list by their class. */
export function ModuleCards({ origin, onFollow, className }: ModulesProps & { className?: string }) {
  const { t } = useI18n()
  return (
    <nav className={classes('qc-modgrid', className)} aria-label={t('功能入口')}>
      {useModuleEntries().map(({ path, title, subtitle, Icon, spotlight }) => (
        <a
          key={path}
          href={routeHref(path)}
          onClick={() => {
            setChatModuleOrigin(origin)
            onFollow?.()
          }}
        >
          <Icon />
          <span>
            <b>{t(title)}</b>
            <small>{t(subtitle)}</small>
          </span>
          {spotlight && <SpotlightDot feature={spotlight} />}
        </a>
      ))}
    </nav>
  )
}

/** The same at the foot of the classic list, with the new chat. */
export function ModuleFooter({ origin, onFollow, onNewChat }: ModulesProps & { onNewChat: () => void }) {
  const { t } = useI18n()
  return (
    <div className="qc-conv-footer">
      {useModuleEntries().map(({ path, action, Icon, spotlight }) => (
        <a
          key={path}
          className={buttonClass({ variant: 'ghost' })}
          href={routeHref(path)}
          onClick={() => {
            setChatModuleOrigin(origin)
            onFollow?.()
          }}
        >
          <Icon size={18} />
          {t(action)}
          {spotlight && <SpotlightDot feature={spotlight} />}
        </a>
      ))}
      <Button variant="primary" onClick={onNewChat}>
        <NewChatIcon />
        {t('新对话')}
      </Button>
    </div>
  )
}
