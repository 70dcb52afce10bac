/*
 * Arranges a list of models into labelled groups for the chosen mode. Each model is turned into a
 * key, models with the same key are collected, and the key then gives the label and the place of
 * the group. Billing and status follow a fixed order of keys; the other modes sort by what the
 * groups contain. Nothing here keeps state or changes the list it is given.
 */
import type { AdminModel } from '../../../core/api/types'
import { HOUSE_VENDOR, isModelUp } from '../../../shell/kit/models'
import { MODEL_STATUS_LABELS } from '../../../shell/kit/ui'
import { isImageOnlyModel, isTtsOnlyModel, isVideoOnlyModel } from '../rules/capabilities'

/** How the shelf may be arranged; the labels are text keys. */
export const GROUP_MODES = [
  { id: 'billing', label: '类型' },
  { id: 'vendor', label: '供应商' },
  { id: 'status', label: '状态' },
  { id: 'none', label: '不分组' },
] as const

/**
 * Derived from the list above, so a new mode does not compile until KEY_OF has an entry for it;
 * KEY_ORDER may go without.
 */
export type GroupMode = (typeof GROUP_MODES)[number]['id']

export interface ShelfGroup {
  readonly key: string
  /** A text key, or a vendor's name. */
  readonly label: string
  /** Those that users can choose come first. */
  readonly models: readonly AdminModel[]
  /** How many of them users can choose. */
  readonly online: number
}

const BILLING_LABELS = {
  chat: '聊天文字类（按 token 计费）',
  image: '生图类（按次计费）',
  video: '生视频类（按秒计费）',
  tts: '配音类（按千字计费）',
} as const

/** The provider of the models that only the demo has. */
const DEMO_PROVIDER = 'mock'

/**
 * A vendor of blanks counts as none. Then the provider decides, and an empty or missing one ends
 * in the group of the unclassified.
 */
export function shelfVendorLabel({ vendor, provider }: Pick<AdminModel, 'vendor' | 'provider'>): string {
  const maker = vendor?.trim()
  if (maker) return maker
  return provider === DEMO_PROVIDER ? HOUSE_VENDOR : provider || '未分类'
}

/**
 * Chat is the remainder: a model with both image and text is not image-only and lands there.
 */
function billingOf(model: AdminModel): keyof typeof BILLING_LABELS {
  if (isImageOnlyModel(model)) return 'image'
  if (isVideoOnlyModel(model)) return 'video'
  return isTtsOnlyModel(model) ? 'tts' : 'chat'
}

const KEY_OF: Readonly<Record<GroupMode, (model: AdminModel) => string>> = {
  billing: billingOf,
  vendor: shelfVendorLabel,
  status: ({ status }) => status,
  // One key for all models makes a single group.
  none: () => '',
}

export const groupKeyOf = (model: AdminModel, mode: GroupMode): string => KEY_OF[mode](model)

/**
 * Looks at own properties only, so a status such as "toString" is not mistaken for a listed one.
 */
const isKeyOf = <Labels extends object>(labels: Labels, key: string): key is keyof Labels & string =>
  Object.hasOwn(labels, key)

/** A text key; a status that is new to the console shows as the backend calls it. */
export const statusLabel = (status: string): string =>
  isKeyOf(MODEL_STATUS_LABELS, status) ? MODEL_STATUS_LABELS[status] : status

export function groupLabelOf(key: string, mode: GroupMode): string {
  if (mode === 'status') return statusLabel(key)
  if (mode === 'billing') return isKeyOf(BILLING_LABELS, key) ? BILLING_LABELS[key] : BILLING_LABELS.chat
  return key
}

/** What is not listed comes last. */
const KEY_ORDER: Readonly<Partial<Record<GroupMode, readonly string[]>>> = {
  billing: ['chat', 'image', 'video', 'tts'],
  status: ['available', 'degraded', 'maintenance', 'offline'],
}

const chinese = new Intl.Collator('zh-Hans-CN')

function compareGroups(mode: GroupMode): (a: ShelfGroup, b: ShelfGroup) => number {
  const order = KEY_ORDER[mode]
  if (order) {
    // A status of "offline" ranks 3 and an unlisted one 4. Groups of equal rank keep the order in
    // which they first appeared, since the sort is stable.
    const rank = ({ key }: ShelfGroup) => (order.includes(key) ? order.indexOf(key) : order.length)
    return (a, b) => rank(a) - rank(b)
  }
  // Groups with at least one model up come first, however many that is; then the larger group,
  // then the label in Chinese collation.
  return (a, b) =>
    Number(b.online > 0) - Number(a.online > 0) ||
    b.models.length - a.models.length ||
    chinese.compare(a.label, b.label)
}

export function groupShelfModels(models: readonly AdminModel[], mode: GroupMode): ShelfGroup[] {
  const members = new Map<string, AdminModel[]>()
  for (const model of models) {
    const key = groupKeyOf(model, mode)
    const group = members.get(key)
    if (group) group.push(model)
    else members.set(key, [model])
  }
  return [...members]
    .map(([key, group]): ShelfGroup => {
      // Two filters rather than a sort: within each half the models keep the order of the list.
      const up = group.filter(isModelUp)
      const down = group.filter(model => !isModelUp(model))
      return { key, label: groupLabelOf(key, mode), models: [...up, ...down], online: up.length }
    })
    .sort(compareGroups(mode))
}
