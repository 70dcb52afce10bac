import { Check, Copy, Eye, X } from 'lucide-react'
import { memo, type ReactNode, use, useEffect, useMemo, useRef, useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { previewText } from '../../core/i18n/preview'
import { copyToClipboard } from '../../shell/kit/device/clipboard'
import { GrowingContext } from './AnswerContext'
import { DiagramBlock } from './DiagramBlock'
import { DrawingCard, PendingCard } from './DrawingCard'
import { isDeadly } from './drawingGuard'
import { HtmlPreviewOverlay } from './HtmlPreviewOverlay'
import { highlightCode, isColouredLater, languageLabel, splitGrowingCode } from './highlight'
import { hasSvgClosingTag, isSvgMarkup, sanitizeInlineSvg } from './inlineSvg'
import { classNamesOf, nodeText } from './nodeText'
import { highlighter } from './tools'

const PREVIEW_LANGUAGES: readonly string[] = ['html', 'svg', 'xml']
const COPY_NOTE_MS = 1500

export interface CodeBlockProps {
  readonly className?: string | undefined
  readonly children?: ReactNode
  readonly generating: boolean
  readonly onZoom: (svg: string) => void
}

export function CodeBlock({ className = '', children, generating, onZoom }: CodeBlockProps) {
  const { t } = useI18n()
  const language = /language-(\S+)/.exec(`${className} ${classNamesOf(children)}`)?.[1] ?? ''
  const code = nodeText(children)

  const isDrawing = language.toLowerCase() === 'svg' || isSvgMarkup(code)
  const isGrowing = use(GrowingContext)
  const isComplete = isDrawing && (!isGrowing || hasSvgClosingTag(code))
  const drawing = useMemo(
    () => (isComplete && !isDeadly(code) ? sanitizeInlineSvg(code) : null),
    [isComplete, code],
  )

  if (language.toLowerCase() === 'mermaid') {
    return <DiagramBlock code={code.trim()} generating={generating} onZoom={onZoom} />
  }
  if (isDrawing && !isComplete) return <PendingCard>{t('示意图绘制中…')}</PendingCard>
  if (drawing) return <DrawingCard source={code} svg={drawing} onZoom={onZoom} />
  return <SourceCode code={code} language={language} generating={generating} />
}

/** With it a command would run as soon as it is pasted into a terminal. */
const withoutLastBreak = (code: string): string => code.replace(/\r?\n$/, '')

interface SourceCodeProps {
  readonly code: string
  readonly language: string
  readonly generating: boolean
}

function SourceCode({ code, language, generating }: SourceCodeProps) {
  const hljs = highlighter.useTool()
  const [isPreviewed, setIsPreviewed] = useState(false)
  const shown = useRef<HTMLPreElement>(null)
  const isGrowing = use(GrowingContext)
  const parts = isGrowing ? splitGrowingCode(code) : [code]
  const hasPreview = !generating && PREVIEW_LANGUAGES.includes(language.toLowerCase())

  return (
    <div className="qc-code">
      <div className="qc-code-head">
        <span>{hljs && language ? languageLabel(hljs, language) : language || 'code'}</span>
        <div>
          {hasPreview && (
            <button type="button" onClick={() => setIsPreviewed(true)}>
              <Eye size={13} className="qc-icon" />
              {previewText('preview')}
            </button>
          )}
          <CopyButton text={() => withoutLastBreak(code || (shown.current?.textContent ?? ''))} />
        </div>
      </div>
      <pre ref={shown} translate="no">
        <code>
          {parts.map((part, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: parts are only ever added at the end
            <CodePart key={index} code={part} language={isGrowing && isColouredLater(part) ? '' : language} />
          ))}
        </code>
      </pre>
      {isPreviewed && <HtmlPreviewOverlay code={code} onClose={() => setIsPreviewed(false)} />}
    </div>
  )
}

const CodePart = memo(function CodePart({ code, language }: { code: string; language: string }) {
  const hljs = highlighter.useTool()
  const html = useMemo(() => hljs && highlightCode(hljs, code, language), [hljs, code, language])
  if (html === null) return <span>{code}</span>
  // biome-ignore lint/security/noDangerouslySetInnerHtml: the highlighter escapes the code and adds only spans
  return <span dangerouslySetInnerHTML={{ __html: html }} />
})

const COPY_STATES = {
  idle: { label: '复制', Icon: Copy },
  ok: { label: '已复制', Icon: Check },
  fail: { label: '复制失败，请长按选择', Icon: X },
} as const

function CopyButton({ text }: { text: () => string }) {
  const { t } = useI18n()
  const [state, setState] = useState<keyof typeof COPY_STATES>('idle')
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])

  const copy = async () => {
    const isCopied = await copyToClipboard(text())
    setState(isCopied ? 'ok' : 'fail')
    clearTimeout(timer.current)
    timer.current = setTimeout(() => setState('idle'), COPY_NOTE_MS)
  }

  const { label, Icon } = COPY_STATES[state]
  return (
    <button type="button" className={state === 'fail' ? 'is-failed' : undefined} onClick={copy}>
      <Icon size={13} className="qc-icon" />
      {t(label)}
    </button>
  )
}
