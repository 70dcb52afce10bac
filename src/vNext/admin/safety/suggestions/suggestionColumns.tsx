import type { Suggestion, SuggestionCategory } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../../shell/kit/format'
import { Chip, type Column, classes } from '../../../shell/kit/ui'

export const SUGGESTION_CATEGORY_LABELS = {
  chat: '聊天',
  write: '写作',
  image: '文生图',
  video: '视频',
} as const satisfies Record<SuggestionCategory, string>

const CATEGORY: Column<Suggestion> = {
  id: 'category',
  label: '类别',
  place: 'sub',
  cell: ({ category }) => <Word text={SUGGESTION_CATEGORY_LABELS[category]} />,
}

const SOURCE: Column<Suggestion> = {
  id: 'source',
  label: '来源',
  place: 'state',
  cell: ({ source }) =>
    source === 'auto' ? (
      <Chip tone="neutral">
        <Word text="自动" />
      </Chip>
    ) : (
      <Chip>
        <Word text="手工" />
      </Chip>
    ),
}

const STATUS: Column<Suggestion> = {
  id: 'status',
  label: '状态',
  place: 'state',
  cell: ({ status }) => <Word text={status === 'active' ? '生效' : '已下架'} />,
  inCard: ({ status }) => (
    <Chip tone={status === 'active' ? 'ok' : 'neutral'}>
      <Word text={status === 'active' ? '生效' : '已下架'} />
    </Chip>
  ),
}

const WINDOW: Column<Suggestion> = {
  id: 'window',
  label: '窗口',
  wrap: true,
  cell: ({ startsAt, endsAt }) => (startsAt || endsAt) && <Window startsAt={startsAt} endsAt={endsAt} />,
}

export const SUGGESTION_COLUMNS: readonly Column<Suggestion>[] = [
  {
    id: 'text',
    label: '文案',
    cell: ({ text, prompt, status }) => (
      <div className={classes('qc-suggestion', status === 'retired' && 'is-retired')}>
        <b>{text}</b>
        {prompt && <small title={prompt}>{prompt}</small>}
      </div>
    ),
  },
  CATEGORY,
  SOURCE,
  STATUS,
  WINDOW,
  {
    id: 'created',
    label: '创建时间',
    cell: ({ createdAt }) => <span className="qc-num">{formatDateTime(createdAt)}</span>,
  },
]

export const SUGGESTION_CARD_COLUMNS: readonly Column<Suggestion>[] = [
  { id: 'text', label: '文案', place: 'title', cell: ({ text }) => text },
  CATEGORY,
  SOURCE,
  STATUS,
  {
    id: 'prompt',
    label: '提示词',
    place: 'line',
    cell: ({ prompt }) => prompt && <p className="qc-suggestion-prompt">{prompt}</p>,
  },
  WINDOW,
]

/** Columns are made once, their words in the language of the moment. */
function Word({ text }: { readonly text: string }) {
  return useI18n().t(text)
}

function Window({ startsAt, endsAt }: Pick<Suggestion, 'startsAt' | 'endsAt'>) {
  const { t } = useI18n()
  return (
    <span className="qc-num qc-suggestion-times">
      <span>{startsAt ? formatDateTime(startsAt) : t('即刻')} ~</span>{' '}
      <span>{endsAt ? formatDateTime(endsAt) : t('不限')}</span>
    </span>
  )
}
