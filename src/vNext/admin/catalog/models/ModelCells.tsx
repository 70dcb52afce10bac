/*
 * Small pieces that show one model: its name, price groups, vendor, state and supply. They keep no
 * state and load nothing; what they show comes from the model and, for the groups, from a map of
 * names. SupplyChips and SupplyNotes are apart because the chips sit among the tags while the
 * notes take their own place.
 */
import type { AdminModel } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Chip } from '../../../shell/kit/ui'
import { ConditionalFallbackNote } from '../rules/ConditionalFallbackNote'
import { SupplyRiskChip } from '../rules/SupplyRiskChip'
import { ImageRouteNote, MaintenanceSourceChip } from './SupplyNotes'
import { shelfVendorLabel, statusLabel } from './shelfGroups'

interface ModelProps {
  readonly model: AdminModel
}

/** Names of the price groups by their ids. */
export type GroupNames = ReadonlyMap<string, string>

export function ModelName({ model }: ModelProps) {
  const { t } = useI18n()
  return (
    <>
      <b title={model.displayName}>{model.displayName}</b>
      {model.isDefault && (
        <>
          {' '}
          <span className="qc-model-first" title={t('App 端新用户/新会话的初始选中模型')}>
            <Chip tone="neutral">{t('App 初始')}</Chip>
          </span>
        </>
      )}
    </>
  )
}

interface GroupTagsProps extends ModelProps {
  readonly groupNames: GroupNames
}

/**
 * A group whose name is not in the map, as before the groups are loaded, shows its id. A model
 * without groups draws nothing.
 */
export function GroupTags({ model, groupNames }: GroupTagsProps) {
  const { t } = useI18n()
  return model.groups.map(id => (
    <Chip key={id} tone="neutral">
      {t(groupNames.get(id) ?? id)}
    </Chip>
  ))
}

/** Whose model it is, and under which name it is called there when that is another one. */
export function ModelVendor({ model }: ModelProps) {
  // An upstream name equal to the id counts as none. With id "a" and upstream name "b" the cell
  // reads "vendor → b", and the tooltip repeats it in full for a narrow column.
  const { t } = useI18n()
  const vendor = t(shelfVendorLabel(model))
  const upstream = model.upstreamModel !== model.id ? model.upstreamModel : ''
  return (
    <span className="qc-model-vendor" title={upstream ? `${vendor} → ${upstream}` : vendor}>
      {vendor}
      {upstream && <small className="qc-admin-code"> → {upstream}</small>}
    </span>
  )
}

/**
 * The status becomes part of a class name, such as qc-dot-offline, so a new status needs a style
 * as well as a label.
 */
export function ModelState({ model }: ModelProps) {
  const { t } = useI18n()
  return (
    <span className="qc-admin-state">
      <i className={`qc-dot qc-dot-${model.status}`} />
      {t(statusLabel(model.status))}
    </span>
  )
}

export function SupplyChips({ model }: ModelProps) {
  return (
    <>
      <SupplyRiskChip m={model} />
      <MaintenanceSourceChip m={model} />
    </>
  )
}

export function SupplyNotes({ model }: ModelProps) {
  return (
    <>
      <ConditionalFallbackNote fallback={model.conditionalFallback} />
      <ImageRouteNote route={model.conditionalImage1024Route} />
    </>
  )
}
