import { useMemo } from 'react'
import type { AdminPreset, PresetKind } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Chip, type Column, DataTable, StateBlock } from '../../../shell/kit/ui'
import { KIND_LABELS, STATUS_LABELS } from './presetWords'

const COLUMNS: readonly Column<AdminPreset>[] = [
  { id: 'kind', label: '类型', place: 'sub', cell: ({ kind }) => <Word text={KIND_LABELS[kind]} /> },
  {
    id: 'name',
    label: '名字',
    place: 'title',
    cell: ({ name, body }) => (
      <div className="qc-preset-name">
        <b>{name}</b>
        <small>{body}</small>
      </div>
    ),
    inCard: ({ name }) => name,
  },
  {
    id: 'intro',
    label: '说明',
    place: 'line',
    wrap: true,
    cell: ({ intro }) => intro,
    inCard: ({ intro, body }) => (
      <div className="qc-preset-name">
        {intro}
        <small>{body}</small>
      </div>
    ),
  },
  { id: 'order', label: '排序', numeric: true, cell: ({ sortOrder }) => sortOrder },
  {
    id: 'status',
    label: '状态',
    place: 'state',
    cell: ({ status }) => (
      <Chip tone={status === 'published' ? 'ok' : 'neutral'}>
        <Word text={STATUS_LABELS[status]} />
      </Chip>
    ),
  },
]

/** Columns are made once, their words in the language of the moment. */
function Word({ text }: { readonly text: string }) {
  return useI18n().t(text)
}

interface PresetTableProps {
  readonly presets: readonly AdminPreset[]
  readonly filter: PresetKind | 'all'
  /** Being shown or hidden at the moment. */
  readonly turningId: string | null
  readonly onEdit: (preset: AdminPreset) => void
  readonly onTurn: (preset: AdminPreset) => void
  readonly onRemove: (preset: AdminPreset) => void
}

export function PresetTable({ presets, filter, turningId, onEdit, onTurn, onRemove }: PresetTableProps) {
  const { t } = useI18n()
  const rows = useMemo(
    () => presets.filter(({ kind }) => filter === 'all' || kind === filter),
    [presets, filter],
  )
  if (rows.length === 0) {
    return <StateBlock title={t('还没有官方场景与指令')} hint={t('点右上角「新建」')} />
  }
  return (
    <DataTable
      label={t('场景预设')}
      className="qc-preset-rows"
      rows={rows}
      idOf={({ id }) => id}
      columns={COLUMNS}
      actions={preset => [
        { label: t('编辑'), onSelect: () => onEdit(preset) },
        {
          id: 'switch',
          label: t(preset.status === 'published' ? 'aop.hidePreset' : 'aop.publishPreset'),
          busy: preset.id === turningId,
          onSelect: () => onTurn(preset),
        },
        { label: t('删除'), danger: true, onSelect: () => onRemove(preset) },
      ]}
    />
  )
}
