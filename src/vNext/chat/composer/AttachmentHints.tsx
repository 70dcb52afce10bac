import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatGroupedNumber } from '../../shell/kit/format'
import { shortFileName } from '../attachments/documentKind'
import { DOC_REWRITE_THRESHOLD_CHARS } from '../rules/chatDefaults'
import { useComposerState } from './composerContext'
import type { ComposerState } from './composerMemory'

const longestDoc = ({ docs, retryDraft }: ComposerState): number =>
  Math.max(0, ...docs.map(({ chars }) => chars), ...(retryDraft?.files.map(({ item }) => item.chars) ?? []))

/** The first of several files: the only one that an answer can be written back into. */
function firstOfSeveral({ docs }: ComposerState): string | null {
  const files = docs.filter(({ kind }) => kind === 'file')
  return files.length > 1 ? (files[0]?.name ?? null) : null
}

export function AttachmentHints() {
  const { t } = useI18n()
  const longest = useComposerState(longestDoc)
  const first = useComposerState(firstOfSeveral)
  return (
    <>
      {longest > DOC_REWRITE_THRESHOLD_CHARS && (
        <p className="qc-composer-note">
          {t('文档较长（{n} 字）：AI 单次输出有限，整篇修改请在发送后用回答下方的「分段修改整篇并下载」', {
            n: formatGroupedNumber(longest),
          })}
        </p>
      )}
      {first !== null && (
        <p className="qc-composer-note">
          {t('提问会读全部文件；但回答下方的「修改稿 / 保留原样式修改」只处理第一个文件（{name}）', {
            name: shortFileName(first),
          })}
        </p>
      )}
    </>
  )
}
