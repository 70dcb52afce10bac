import { cutText } from '../../core/cutText'

export const MAX_EXTRACTED_CHARS = 200_000

const TRUNCATION_SUFFIX = '\n…（内容过长，已截断）'

/** At most `max` characters, the notice that something is missing included. */
export function truncateExtractedText(text: string, max = MAX_EXTRACTED_CHARS): string {
  return text.length <= max ? text : cutText(text, max - TRUNCATION_SUFFIX.length) + TRUNCATION_SUFFIX
}
