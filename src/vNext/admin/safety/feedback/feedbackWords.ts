import type { AdminFeedbackItem } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'

const LONGEST_WHOLE_TEXT = 64

/** Whether a text is shown in part until somebody asks for the rest. */
export const isFoldable = (text: string): boolean => text.length > LONGEST_WHOLE_TEXT || /[\r\n]/.test(text)

const FEEDBACK_PLATFORM_LABELS: Readonly<Record<string, string>> = {
  web: '网页',
  'android-app': 'Android 应用',
}

/** What the feedback was sent from. A platform without a name of its own shows by its id. */
export function platformName({ platform }: Pick<AdminFeedbackItem, 'platform'>): string {
  if (!platform) return '—'
  const label = Object.hasOwn(FEEDBACK_PLATFORM_LABELS, platform) && FEEDBACK_PLATFORM_LABELS[platform]
  return label ? translate(label) : platform
}
