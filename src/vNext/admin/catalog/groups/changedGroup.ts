import type { AdminModelGroup } from '../../../core/api/types'
import type { GroupBody } from './groupForm'

type Field = keyof Omit<GroupBody, 'allowBelowCost'>

/** What the editor calls them; text keys. */
const FIELDS = {
  name: '名称',
  description: '描述',
  multiplierMicros: '倍率',
  visible: '对用户可见',
  sortOrder: '排序',
  models: '组内模型',
} as const satisfies Record<Field, string>

const isField = (key: string): key is Field => Object.hasOwn(FIELDS, key)

/** Members count as a set: their order is the shelf's. */
function comparable(group: AdminModelGroup | GroupBody, field: Field): string {
  if (field !== 'models') return String(group[field] ?? '')
  const ids = group.models.map(model => (typeof model === 'string' ? model : model.id))
  return JSON.stringify(ids.toSorted())
}

/** The save with everything that the form left as it was opened as it is stored now. */
export function withoutStaleFields(
  opened: AdminModelGroup,
  now: AdminModelGroup,
  body: GroupBody,
): GroupBody {
  const stored: GroupBody = {
    ...now,
    models: now.models.map(({ id }) => id),
    description: now.description ?? '',
  }
  const stale = Object.keys(FIELDS)
    .filter(isField)
    .filter(field => {
      const sent = comparable(body, field)
      return sent === comparable(opened, field) && sent !== comparable(now, field)
    })
  return { ...body, ...Object.fromEntries(stale.map(field => [field, stored[field]])) }
}

/** What somebody else has changed since the editor opened and this save would change back. */
export const changedMeanwhile = (opened: AdminModelGroup, now: AdminModelGroup, body: GroupBody): string[] =>
  Object.keys(FIELDS)
    .filter(isField)
    .filter(field => {
      const current = comparable(now, field)
      return current !== comparable(opened, field) && current !== comparable(body, field)
    })
    .map(field => FIELDS[field])
