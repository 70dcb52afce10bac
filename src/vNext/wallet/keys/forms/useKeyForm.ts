import { useCallback, useState } from 'react'
import type { ModelShelfDesk } from '../useModelShelf'
import type { KeyForm, KeyFormFault } from './keyForm'

/** The field that bears the fault of another: both limits are wrong together. */
const FAULT_OF: { readonly [field: PropertyKey]: keyof KeyFormFault | undefined } = {
  name: 'name',
  dailyLimit: 'limits',
  totalLimit: 'limits',
  count: 'count',
  rpm: 'rpm',
  ips: 'ips',
}

const NO_FAULT: KeyFormFault = {}

const fieldsOf = <Form extends KeyForm>(form: Partial<Form>) => Object.keys(form) as (keyof Form)[]

export interface KeyFormState<Form extends KeyForm> {
  readonly values: Form
  readonly change: (patch: Partial<Form>) => void
  /** Models that the group does not offer are no longer chosen. */
  readonly pickGroup: (groupId: string | null) => void
  /** Another object with every new fault. */
  readonly fault: KeyFormFault
  readonly setFault: (fault: KeyFormFault) => void
  readonly isDirty: boolean
  readonly reset: () => void
}

export function useKeyForm<Form extends KeyForm>(start: Form, shelf: ModelShelfDesk): KeyFormState<Form> {
  const [first] = useState(start)
  const [values, setValues] = useState(start)
  const [fault, setFault] = useState(NO_FAULT)

  const change = useCallback((patch: Partial<Form>) => {
    setValues(values => ({ ...values, ...patch }))
    const mended = fieldsOf(patch).map(field => FAULT_OF[field])
    setFault(fault => (mended.some(name => name && fault[name]) ? NO_FAULT : fault))
  }, [])
  const pickGroup = (groupId: string | null) => {
    const offered = new Set(shelf.modelsFor(groupId).map(({ id }) => id))
    setValues(values => ({ ...values, groupId, models: values.models.filter(id => offered.has(id)) }))
  }
  const reset = () => {
    setValues(first)
    setFault(NO_FAULT)
  }
  const isDirty = fieldsOf(first).some(field => String(values[field]) !== String(first[field]))
  return { values, change, pickGroup, fault, setFault, isDirty, reset }
}
