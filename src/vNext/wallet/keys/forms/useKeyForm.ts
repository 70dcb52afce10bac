import { useState } from 'react'
import type { ModelShelfDesk } from '../useModelShelf'
import type { KeyForm, KeyFormFault } from './keyForm'

/** The field that bears the fault of another: both limits are wrong together. */
const FAULT_OF: { readonly [field: string]: keyof KeyFormFault | undefined } = {
  name: 'name',
  dailyLimit: 'limits',
  totalLimit: 'limits',
  count: 'count',
  rpm: 'rpm',
  ips: 'ips',
}

const NO_FAULT: KeyFormFault = {}

export interface KeyFormState<Form extends KeyForm> {
  readonly values: Form
  readonly change: (patch: Partial<Form>) => void
  /** Models that the group does not offer are no longer chosen. */
  readonly pickGroup: (groupId: string | null) => void
  /** Another object with every new fault. */
  readonly fault: KeyFormFault
  readonly setFault: (fault: KeyFormFault) => void
}

/** What both forms of a key do with what is typed. It lies with whoever sends it. */
export function useKeyForm<Form extends KeyForm>(
  values: Form,
  setValues: (next: (values: Form) => Form) => void,
  shelf: ModelShelfDesk,
): KeyFormState<Form> {
  const [fault, setFault] = useState(NO_FAULT)

  const change = (patch: Partial<Form>) => {
    setValues(values => ({ ...values, ...patch }))
    const mended = Object.keys(patch).map(field => FAULT_OF[field])
    setFault(fault => (mended.some(name => name && fault[name]) ? NO_FAULT : fault))
  }
  const pickGroup = (groupId: string | null) => {
    const offered = new Set(shelf.modelsFor(groupId).map(({ id }) => id))
    setValues(values => ({ ...values, groupId, models: values.models.filter(id => offered.has(id)) }))
  }
  return { values, change, pickGroup, fault, setFault }
}
