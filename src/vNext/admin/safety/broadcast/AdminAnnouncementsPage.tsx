import { BroadcastPage } from './BroadcastPage'
import { ANNOUNCEMENTS } from './channels'

export const AdminAnnouncementsPage = () => <BroadcastPage channel={ANNOUNCEMENTS} />
