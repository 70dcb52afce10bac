import { useEffect } from 'react'
import { useApi, useSession } from '../../core/contexts'
import { isTeenMode } from '../../core/flags/teenMode'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { hasDraft } from '../../shell/kit/data/drafts'
import { useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { useKept } from '../../shell/kit/data/useKept'
import { dismissFeatureSpotlight } from '../../shell/kit/guides/marks'
import { ErrorState, StateBlock } from '../../shell/kit/ui'
import { CHARACTER_EDITOR, loreEditors } from '../own/editors'
import { CharacterSpace } from './CharacterSpace'
import { HallDoorstep, HallSpinner, RoleplayPageFrame } from './RoleplayPageFrame'
import { ScriptHall } from './ScriptHall'
import { HALL_SPACE, type RoleplaySpace } from './space'
import { useAttestation } from './useAttestation'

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
      <HallDoorstep>
        <StateBlock page title={t('青少年模式已开启')} hint={hint} />
      </HallDoorstep>
    )
  }
  const gate = status.data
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
  const space = gate.scriptsEnabled ? chosenSpace || 'scripts' : 'roles'
  const Space = SPACES[space]
  return (
    <RoleplayPageFrame dialog={dialog}>
      <Space
        gate={gate}
        attested={attested}
        onNeedAttest={ask}
        onAttested={markConfirmed}
        space={space}
        onSpace={setChosenSpace}
      />
    </RoleplayPageFrame>
  )
}
