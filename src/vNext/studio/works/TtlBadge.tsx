import { Chip } from '../../shell/kit/ui'
import type { RelayTtl } from './retention'

/** How long the backend still keeps a work; nothing where that has no end. */
export function TtlBadge({ ttl }: { ttl: RelayTtl }) {
  if (ttl.kind !== 'staged' && ttl.kind !== 'synced') return null
  return <Chip tone={ttl.kind === 'synced' && ttl.danger ? 'danger' : 'neutral'}>{ttl.text}</Chip>
}
