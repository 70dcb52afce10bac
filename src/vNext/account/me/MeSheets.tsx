import { useSession } from '../../core/contexts'
import { CheckinSheet } from '../../wallet/checkinSheet'
import { InviteSheet } from '../invite/InviteSheet'
import { AccountSecuritySheet } from '../security/AccountSecuritySheet'
import { AboutSheet } from './about/AboutSheet'
import { ChangelogSheet } from './about/ChangelogSheet'
import { AppearanceSheet } from './appearance/AppearanceSheet'
import { NicknameSheet } from './NicknameSheet'
import { ServiceStatusSheet } from './ServiceStatusSheet'

export type MeSheet =
  'appearance' | 'nickname' | 'invite' | 'security' | 'status' | 'checkin' | 'about' | 'changelog'

interface MeSheetsProps {
  readonly shown: MeSheet | null
  readonly onShow: (sheet: MeSheet | null) => void
  readonly onCheckedIn: () => void
}

/** Everything that can lie over the Me page, in a chunk of its own. */
export function MeSheets({ shown, onShow, onCheckedIn }: MeSheetsProps) {
  const { user } = useSession()
  const close = () => onShow(null)
  const place = (sheet: MeSheet) => ({ open: shown === sheet, onClose: close })
  return (
    <>
      <AppearanceSheet {...place('appearance')} />
      <NicknameSheet {...place('nickname')} current={user?.displayName ?? ''} />
      <InviteSheet {...place('invite')} />
      <AccountSecuritySheet {...place('security')} />
      <ServiceStatusSheet {...place('status')} />
      <CheckinSheet {...place('checkin')} onClaimed={onCheckedIn} />
      {/* The release notes lie over it. */}
      <AboutSheet
        open={shown === 'about' || shown === 'changelog'}
        onClose={close}
        onOpenChangelog={() => onShow('changelog')}
      />
      <ChangelogSheet open={shown === 'changelog'} onClose={() => onShow('about')} />
    </>
  )
}
