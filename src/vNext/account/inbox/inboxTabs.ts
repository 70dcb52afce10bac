export const INBOX_TABS = ['notices', 'announcements', 'replies'] as const
export type InboxTab = (typeof INBOX_TABS)[number]

/** Text keys. */
const TAB_LABELS = {
  notices: '通知',
  announcements: '公告',
  replies: '反馈回复',
} as const satisfies Record<InboxTab, string>

export const inboxTabLabel = (tab: InboxTab): string => TAB_LABELS[tab]

export const normalizeInboxTab = (value: string | null | undefined): InboxTab =>
  INBOX_TABS.find(tab => tab === value) ?? 'notices'

/** Announcements are acknowledged in their pop-up and never count. */
export function inboxTabUnread(
  tab: InboxTab,
  counts: { readonly notices: number; readonly replies: number },
): number {
  return tab === 'announcements' ? 0 : counts[tab]
}
