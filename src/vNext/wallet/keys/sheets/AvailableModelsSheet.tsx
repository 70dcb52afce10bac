import { ChevronDown } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import type { Model, ModelGroupView, ModelStatus } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Chip, Loaded, Sheet } from '../../../shell/kit/ui'
import { CopyRow } from '../CopyLine'
import { groupMultiplierText } from '../keySummaries'
import { toggled } from '../list/selection'
import { countShelfModels, groupModelsByVendor, shelfModelPriceText } from '../modelShelf'
import type { CopyDesk } from '../useCopyDesk'
import type { ModelShelfDesk } from '../useModelShelf'
import './keySheets.css'

interface AvailableModelsSheetProps {
  readonly open: boolean
  readonly onClose: () => void
  readonly shelf: ModelShelfDesk
  readonly desk: CopyDesk
}

/** What a key can call: by price group where the account has them, else by kind and maker. */
export function AvailableModelsSheet({ open, onClose, shelf, desk }: AvailableModelsSheetProps) {
  const { t } = useI18n()
  // Null until the user opens or closes one: then the default groups are open.
  const [chosenIds, setChosenIds] = useState<ReadonlySet<string> | null>(null)
  const { state } = shelf
  const count = state.status === 'ready' ? countShelfModels(state.data) : null
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={count === null ? t('可用模型') : t('可用模型（{n}）', { n: count })}
    >
      <Loaded state={state}>
        {({ groups, flat = [] }) => {
          const openIds = chosenIds ?? defaultIds(groups?.items ?? [])
          return (
            <>
              <p className="qc-hint">
                {t('点击模型可复制 ID（手填模型名的软件用）。视频模型仅限 App 内使用，不能通过 Key 调用。')}
                {groups && t('价格为各分组折后价。')}
              </p>
              {groups?.items.map(group => (
                <PriceGroup
                  key={group.id}
                  group={group}
                  open={openIds.has(group.id)}
                  onToggle={() => setChosenIds(toggled(openIds, [group.id]))}
                  desk={desk}
                />
              ))}
              {!groups && <ModelsByKind models={flat} desk={desk} />}
            </>
          )
        }}
      </Loaded>
    </Sheet>
  )
}

const defaultIds = (groups: readonly ModelGroupView[]): ReadonlySet<string> =>
  new Set(groups.filter(({ isDefault }) => isDefault).map(({ id }) => id))

interface PriceGroupProps {
  readonly group: ModelGroupView
  readonly open: boolean
  readonly onToggle: () => void
  readonly desk: CopyDesk
}

function PriceGroup({ group, open, onToggle, desk }: PriceGroupProps) {
  const { t } = useI18n()
  return (
    <section className="qc-shelf">
      <h3>
        <button type="button" aria-expanded={open} onClick={onToggle}>
          <span>
            {t(group.name)} <span className="qc-muted">{groupMultiplierText(group.multiplierMicros)}</span>
          </span>
          <small>{t('{n} 个模型', { n: group.models.length })}</small>
          <ChevronDown size={16} className="qc-icon" />
        </button>
      </h3>
      {open && group.models.map(model => <ModelRow key={model.id} model={model} desk={desk} />)}
    </section>
  )
}

const isVideo = (model: Model) => model.videoPricePerSecondMicrounits != null
const isImage = (model: Model) => !isVideo(model) && model.imagePricePerImageMicrounits != null

function ModelsByKind({ models, desk }: { models: readonly Model[]; desk: CopyDesk }) {
  const { t } = useI18n()
  const others = models.filter(model => !isVideo(model) && !isImage(model))
  const sections = [
    ...groupModelsByVendor(others).map(({ name, models }) => ({
      name,
      models,
      extra: <small>{t('{n} 个模型', { n: models.length })}</small>,
    })),
    { name: '生图', models: models.filter(isImage), extra: null },
    { name: '视频（仅 App 内）', models: models.filter(isVideo), extra: null },
  ] satisfies readonly { name: string; models: readonly Model[]; extra: ReactNode }[]
  return sections
    .filter(({ models }) => models.length > 0)
    .map(({ name, models, extra }) => (
      <section key={name} className="qc-shelf">
        <h3>
          {t(name)}
          {extra}
        </h3>
        {models.map(model => (
          <ModelRow key={model.id} model={model} desk={desk} />
        ))}
      </section>
    ))
}

const STATUS_WORDS = {
  available: null,
  degraded: '波动',
  maintenance: '维护中',
  offline: 'acc.modelOffline',
} as const satisfies Record<ModelStatus, string | null>

function ModelRow({ model, desk }: { model: Model; desk: CopyDesk }) {
  const { t } = useI18n()
  const status = STATUS_WORDS[model.status]
  return (
    <CopyRow text={model.id} field={`model-${model.id}`} desk={desk}>
      <b>{model.displayName}</b> {status && <Chip tone="neutral">{t(status)}</Chip>}{' '}
      {isVideo(model) && <Chip tone="neutral">{t('仅 App 内')}</Chip>}
      <code>{model.id}</code>
      {shelfModelPriceText(model)}
    </CopyRow>
  )
}
