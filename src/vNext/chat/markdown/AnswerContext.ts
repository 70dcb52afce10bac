import { createContext } from 'react'

/** What the parts of an answer need to know of it, without being drawn again for it. */
export interface AnswerState {
  readonly generating: boolean
  readonly zoom: (svg: string) => void
  /** Whether pictures from outside were asked for. Their address can carry words of the conversation. */
  readonly hasOutsidePictures: boolean
  readonly showOutsidePictures: () => void
}

const ignore = () => undefined

export const AnswerContext = createContext<AnswerState>({
  generating: false,
  zoom: ignore,
  hasOutsidePictures: false,
  showOutsidePictures: ignore,
})

/** Whether the block around is the one that the answer is being written into. */
export const GrowingContext = createContext(false)
