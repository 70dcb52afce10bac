import { useEffect } from 'react'
import type { RoleplayStatus } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { isTeenMode } from '../../core/flags/teenMode'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { hasDraft } from '../../shell/kit/data/drafts'
import { type AsyncResourceState, useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { useKept } from '../../shell/kit/data/useKept'
import { dismissFeatureSpotlight } from '../../shell/kit/guides/marks'
import { ErrorState, StateBlock } from '../../shell/kit/ui'
import { CHARACTER_EDITOR, loreEditors } from '../own/editors'
import { CharacterSpace } from './CharacterSpace'
import { HallDoorstep, HallSpinner, RoleplayPageFrame } from './RoleplayPageFrame'
import { ScriptHall } from './ScriptHall'
import { HALL_SPACE, type RoleplaySpace, type SpaceProps } from './space'
import { useAttestation } from './useAttestation'
import { useHallLists } from './useHallLists'

const SPACES = { scripts: ScriptHall, roles: CharacterSpace } as const

export function RoleplayHallPage() {
  const { t } = useI18n()
  const api = useApi()
  const userId = useSession().user?.id
  const status = useAsyncResource(() => api.roleplay.status(), [api])
  // Whoever was writing a character or its world when the page went away finds it open again.
  const [chosenSpace, setChosenSpace] = useKept<RoleplaySpace | ''>(HALL_SPACE, () =>
    [CHARACTER_EDITOR, loreEditors('character')].some(name => hasDraft(userId, name)) ? 'roles' : '',
  )
  const { attested, ask, markConfirmed, dialog } = useAttestation(status.data?.attested)
  useEffect(() => dismissFeatureSpotlight('roleplay', userId), [userId])

  if (isTeenMode(userId)) {
    const hint = t('剧本馆在青少年模式下不可用，可在「我的 → 青少年模式」关闭')
    return (
      <RoleplayPageFrame>
        <HallDoorstep>
          <StateBlock page title={t('青少年模式已开启')} hint={hint} />
        </HallDoorstep>
      </RoleplayPageFrame>
    )
  }
  const space = status.data?.scriptsEnabled === false ? 'roles' : chosenSpace || 'scripts'
  return (
    <RoleplayPageFrame dialog={dialog}>
      <Hall
        key={space}
        status={status}
        attested={attested}
        onNeedAttest={ask}
        onAttested={markConfirmed}
        space={space}
        onSpace={setChosenSpace}
      />
    </RoleplayPageFrame>
  )
}

interface HallProps extends Omit<SpaceProps, 'gate' | 'lists'> {
  readonly status: AsyncResourceState<RoleplayStatus>
}

/** Its lists are on their way while its gate still is. */
function Hall({ status, ...visit }: HallProps) {
  const { t } = useI18n()
  const gate = status.data
  const lists = useHallLists(visit.space, gate?.ugcUploadEnabled)
  if (!gate) {
    return (
      <HallDoorstep>
        {status.status === 'error' ? (
          <ErrorState page error={status.error} onRetry={status.reload} />
        ) : (
          <HallSpinner />
        )}
      </HallDoorstep>
    )
  }
  if (!gate.enabled) {
    return (
      <HallDoorstep>
        <StateBlock page title={t('剧本馆尚未开放')} hint={t('敬请期待')} />
      </HallDoorstep>
    )
  }
  const Space = SPACES[visit.space]
  return <Space gate={gate} lists={lists} {...visit} />
}
