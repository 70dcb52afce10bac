import type { AdminModel, UpstreamModels } from '../../../core/api/types'

/** The name under which the gateway serves a model of the shelf. */
export const upstreamNameOf = ({ id, upstreamModel }: AdminModel): string => upstreamModel || id

export interface GatewayChannel {
  readonly name: string
  /** How many models it serves. */
  readonly count: number
}

/** A model that the gateway can call. */
export interface UpstreamRow {
  readonly name: string
  readonly channels: readonly string[]
  /** The models of the shelf that it stands behind. */
  readonly shelved: readonly AdminModel[]
}

const chinese = new Intl.Collator('zh-Hans-CN')

export function gatewayChannels({ channels }: UpstreamModels): GatewayChannel[] {
  const counts = new Map<string, number>()
  for (const name of Object.values(channels).flat()) counts.set(name, (counts.get(name) ?? 0) + 1)
  return [...counts].map(([name, count]) => ({ name, count })).sort((a, b) => chinese.compare(a.name, b.name))
}

export function upstreamRows({ names, channels }: UpstreamModels, shelf: readonly AdminModel[]) {
  const shelved = new Map<string, AdminModel[]>()
  for (const model of shelf) {
    const name = upstreamNameOf(model)
    shelved.set(name, [...(shelved.get(name) ?? []), model])
  }
  const serving = new Map(Object.entries(channels))
  return names.map(
    (name): UpstreamRow => ({
      name,
      channels: serving.get(name) ?? [],
      shelved: shelved.get(name) ?? [],
    }),
  )
}

/** The rows with the text in their name or in that of a channel, whatever the case. */
export function matchingRows(rows: readonly UpstreamRow[], text: string): readonly UpstreamRow[] {
  const wanted = text.trim().toLowerCase()
  const matches = (name: string) => name.toLowerCase().includes(wanted)
  return wanted === '' ? rows : rows.filter(({ name, channels }) => matches(name) || channels.some(matches))
}
