import type { TaskStatus } from './api/types'

/** Whatever is no end: a newer backend may name steps that this version has no word for, such as waiting in line. */
export const isTaskRunning = ({ status }: { readonly status: TaskStatus }): boolean =>
  status !== 'succeeded' && status !== 'failed'
