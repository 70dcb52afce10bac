import type { Model } from '../../core/api/types'

/** The model that a studio starts with; the empty text when there is none. */
export function pickMediaModelId(
  models: readonly Pick<Model, 'id' | 'status'>[],
  preferredId: string | null | undefined,
): string {
  const running = models.filter(({ status }) => status !== 'offline')
  return (running.find(({ id }) => id === preferredId) ?? running[0] ?? models[0])?.id ?? ''
}
