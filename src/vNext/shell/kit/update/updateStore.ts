import { create } from 'zustand'

export interface UpdateProgressState {
  readonly bytes: number
  /** 0 while unknown. */
  readonly total: number
  /** Average since the start, in bytes a second. */
  readonly avgBps: number
  /** Stays true for the rest of the download. */
  readonly slow: boolean
}

export interface UpdateStore {
  readonly installing: boolean
  /** Why the last install failed, else empty. */
  readonly error: string
  readonly progress: UpdateProgressState | null
}

/** The running install, as the prompt and the about sheet both show it. */
export const useUpdateStore = create<UpdateStore>(() => ({ installing: false, error: '', progress: null }))
