export interface Announcement {
  id: string
  title: string | null
  content: string
  imageUrl: string | null
  createdAt: string
}

export interface Notice {
  id: string
  title: string | null
  content: string
  imageUrl: string | null
  createdAt: string
}

export interface InboxPollResult {
  serverTime: string
  /** Answers to the user's feedback that were not seen yet. */
  feedbackUnread: number
  latestReplyAt: string | null
  /** Absent means none. */
  noticeUnread?: number
  notices?: Notice[]
}

export type AppPlatform = 'web' | 'android-app' | 'ios-app' | 'native-app'

export interface FeedbackItem {
  id: string
  content: string
  appVersion: string | null
  platform: AppPlatform | null
  hasDiag: boolean
  hasScreenshot: boolean
  createdAt: string
  replies: FeedbackAnswer[]
}

/** A reply as the user sees it. */
export interface FeedbackAnswer {
  id: string
  content: string
  createdAt: string
}

/** The user's personal invite code and what it brought. */
export interface MyInvite {
  code: string
  uses: number
  maxUses: number
  invitees: Invitee[]
  shareText: string
  activity?: InviteActivity
}

export interface Invitee {
  displayName: string | null
  joinedAt: string
}

export interface InviteActivity {
  enabled: boolean
  inviteeBonusMicrounits: number
  inviterRebatePercent: number
  inviterRebateMinMicrounits: number
  inviterRebateMaxMicrounits: number
}
