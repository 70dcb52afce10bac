import { DialogPanel, type DialogPanelProps } from './DialogPanel'
import { DiscardQuestion, useDiscardQuestion } from './DiscardQuestion'

export interface DialogProps extends DialogPanelProps {
  /** Closing it, or leaving the page, first asks whether unsaved input may go. */
  readonly dirty?: boolean
}

export function Dialog({ dirty = false, onClose, ...panel }: DialogProps) {
  const discard = useDiscardQuestion(panel.open, dirty, onClose, panel.closeDisabled)
  return (
    <>
      <DialogPanel {...panel} onClose={discard.requestClose} />
      <DiscardQuestion {...discard} />
    </>
  )
}
