import type { OwnerRoleCard, PublishRequestStatus } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import type { ChipTone } from '../../shell/kit/ui'

interface PublishState {
  readonly label: string
  readonly tone: ChipTone
}

const PRIVATE: PublishState = { label: '仅自用', tone: 'neutral' }

const REQUEST_STATES = {
  pending: { label: '申请上架中', tone: 'accent' },
  rejected: { label: '待修改', tone: 'warn' },
  // It was on the shelf, and a change has taken it off.
  approved: { label: '已撤回，可重新申请', tone: 'warn' },
  withdrawn: PRIVATE,
} as const satisfies Record<PublishRequestStatus, PublishState>

/** How far a script has come on its way to the public shelf. */
export function publishStateOf({
  status,
  publishRequest,
}: Pick<OwnerRoleCard, 'status' | 'publishRequest'>): PublishState {
  if (status === 'published') return { label: '已上架', tone: 'ok' }
  return (publishRequest && REQUEST_STATES[publishRequest.status]) ?? PRIVATE
}

/** What the machine noticed in the cover: categories, each with its word where that says more. */
export function coverFindings({ review }: Pick<OwnerRoleCard, 'review'>): string {
  const findings = review?.fields.find(({ field }) => field === 'portrait')?.findings ?? []
  return findings
    .map(({ category, term }) =>
      term && term !== category
        ? translate('{name}（{note}）', { name: translate(category), note: term })
        : translate(category),
    )
    .join(translate('、'))
}
