import { createContext } from 'react'

/** What the parts of an answer need to know of it, without being drawn again for it. */
export interface AnswerState {
  readonly generating: boolean
  readonly zoom: (svg: string) => void
}

export const AnswerContext = createContext<AnswerState>({ generating: false, zoom: () => undefined })

/** Whether the block around is the one that the answer is being written into. */
export const GrowingContext = createContext(false)
