import { lazyPart } from '../shell/kit/ui/LazyPart'

// What this wing lays over every page of a signed-in user.

export const GenerationTaskWatcher = lazyPart(
  () => import('./generation/GenerationTaskWatcher'),
  'GenerationTaskWatcher',
)
export const GenerationDoneBanner = lazyPart(
  () => import('./generation/GenerationDoneBanner'),
  'GenerationDoneBanner',
)
export const InboxPoller = lazyPart(() => import('./inbox/InboxPoller'), 'InboxPoller')
export const AnnouncementPopup = lazyPart(() => import('./inbox/AnnouncementPopup'), 'AnnouncementPopup')
