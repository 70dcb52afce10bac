/*
 * Composes the canned reply to a turn and cuts it into the pieces that are streamed.
 * `composeReply` puts the role prefix before the answer and, for a script, the story options after
 * it.
 */
import { cutText } from '../../shared/cutText'
import { DEMO_REPLY_TEXT } from '../../state/seeds/talks'
import type { Prompt } from './questions'
import { STORY_OPTIONS } from './script'

const SHOWN_PROMPT_LENGTH = 24

interface ReplyOccasion {
  prompt: Prompt
  systemPrompt: string | null | undefined
  isRegeneration: boolean
  isScript: boolean
}

export function composeReply({ prompt, systemPrompt, isRegeneration, isScript }: ReplyOccasion): string {
  const role = systemPrompt ? rolePrefix(systemPrompt) : ''
  // A regeneration has one fixed text, whatever was attached, and its marker goes before the role
  // prefix.
  const answer = isRegeneration
    ? `（重新回答）${role}这是对刚才内容的另一版演示回答：换一种角度重述要点，接入正式服务后会基于该处上下文重新生成。`
    : role + answerTo(prompt)
  return isScript ? answer + STORY_OPTIONS : answer
}

function rolePrefix(systemPrompt: string): string {
  // Further lines are often lists, which say nothing by their first characters.
  const [line = ''] = systemPrompt.trim().split('\n')
  // Tells that the line was cut; it says nothing of further lines, which are dropped silently.
  const rest = line.length > SHOWN_PROMPT_LENGTH ? '…' : ''
  return `【角色设定生效】${cutText(line, 0, SHOWN_PROMPT_LENGTH)}${rest}\n`
}

function answerTo({ images, files }: Prompt): string {
  // Files come first: a prompt with both files and images is answered for its files only.
  if (files.length > 0) {
    const names = files.map(({ name }) => name).join('、')
    return `已读取 ${files.length} 个文件（${names}）。当前为演示模式，不会真正理解文件内容；接入正式服务后，这里会基于文件作答。`
  }
  if (images.length > 0) {
    return `已收到 ${images.length} 张图片。当前为演示模式，不会真正识别图片内容；接入正式服务后，这里会基于图片作答。`
  }
  return DEMO_REPLY_TEXT
}

/** The pieces in which a reply arrives; joined they are the reply. */
export const replyChunks = (reply: string): string[] =>
  reply.match(/[^，。：；\n]*[，。：；\n]+|[^，。：；\n]+$/g) ?? []
