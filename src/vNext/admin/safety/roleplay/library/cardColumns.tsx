import type { AdminRoleCard, DivinationKind } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { Chip, type ChipTone, type Column } from '../../../../shell/kit/ui'
import { RowTick } from './ticks'

export const TICK_COLUMN: Column<AdminRoleCard> = {
  id: 'tick',
  label: '',
  place: 'title',
  cell: ({ id, name }) => <RowTick id={id} name={name} />,
}

const SHARED_COLUMNS: readonly Column<AdminRoleCard>[] = [
  { id: 'assets', label: '资产', wrap: true, cell: card => <Assets card={card} /> },
  {
    id: 'status',
    label: '状态',
    place: 'state',
    cell: ({ status }) =>
      status === 'published' ? <WordChip text="在架" /> : <WordChip text="隐藏" tone="neutral" />,
  },
  { id: 'review', label: '机审', cell: ({ review }) => <Verdict action={review?.action} /> },
]

const SOURCE_COLUMN: Column<AdminRoleCard> = {
  id: 'source',
  label: '来源',
  place: 'sub',
  cell: ({ owner }) => <Source owner={owner} />,
}

export const CARD_TABLE_COLUMNS: readonly Column<AdminRoleCard>[] = [
  TICK_COLUMN,
  {
    id: 'name',
    label: '名字',
    wrap: true,
    cell: card => (
      <div className="qc-rp-card">
        <Name card={card} />
        {card.intro && <small>{card.intro}</small>}
        {card.type === 'script' && (
          <small>
            <WordCount card={card} />
          </small>
        )}
      </div>
    ),
  },
  SOURCE_COLUMN,
  ...SHARED_COLUMNS,
]

/** What a phone shows of a card. */
export const CARD_CARD_COLUMNS: readonly Column<AdminRoleCard>[] = [
  TICK_COLUMN,
  {
    id: 'name',
    label: '名字',
    place: 'title',
    cell: card => <Name card={card} />,
    words: ({ name }) => name,
  },
  SOURCE_COLUMN,
  {
    id: 'words',
    label: '字',
    place: 'sub',
    cell: card => card.type === 'script' && <WordCount card={card} />,
  },
  ...SHARED_COLUMNS,
]

// Columns are made once, their words in the language of the moment.

function WordChip({ text, tone = 'ok' }: { readonly text: string; readonly tone?: ChipTone }) {
  return <Chip tone={tone}>{useI18n().t(text)}</Chip>
}

const HALLS = { tarot: '塔罗', bazi: '八字', hehun: '合婚' } as const satisfies Record<DivinationKind, string>

function Name({ card: { name, divinationKind: hall } }: { readonly card: AdminRoleCard }) {
  const { t } = useI18n()
  return (
    <>
      <b>{name}</b>
      {hall && (
        <span className="qc-rp-hall" title={t('玄学馆入口卡：下架或删除会让对应玩法从玄学馆消失')}>
          <Chip tone="accent">{t('玄学馆·{k}', { k: t(HALLS[hall] ?? hall) })}</Chip>
        </span>
      )}
    </>
  )
}

function WordCount({ card: { wordCount } }: { readonly card: AdminRoleCard }) {
  return `${wordCount ?? 0} ${useI18n().t('字')}`
}

function Source({ owner }: Pick<AdminRoleCard, 'owner'>) {
  const { t } = useI18n()
  if (!owner) return t('官方')
  const value = owner.displayName || owner.email || owner.id
  return <span className="qc-rp-name">{t('{label}：{value}', { label: t('act.thUser'), value })}</span>
}

function Assets({ card }: { readonly card: AdminRoleCard }) {
  const { t } = useI18n()
  const { type, avatarMime, portraitMime, greetingAudioMime } = card
  const parts = [
    avatarMime ? '头像✓' : '头像—',
    type === 'character' && (portraitMime ? '立绘✓' : '立绘—'),
    greetingAudioMime ? '语音✓' : '语音—',
  ]
  return <span className="qc-rp-assets">{parts.map(part => part && <span key={part}>{t(part)}</span>)}</span>
}

function Verdict({ action }: { readonly action: string | undefined }) {
  const { t } = useI18n()
  if (action === 'block') return <WordChip text="含硬拦词" tone="danger" />
  if (action === 'flag') return <WordChip text="有留痕" tone="warn" />
  return t('干净')
}
