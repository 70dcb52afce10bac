import { BroadcastPage } from './BroadcastPage'
import { NOTICES } from './channels'

export const AdminNoticesPage = () => <BroadcastPage channel={NOTICES} />
