import type { RefObject } from 'react'

interface FilePickerProps {
  readonly input: RefObject<HTMLInputElement | null>
  readonly label: string
  readonly accept: string
  readonly onPick: (file: File) => void
}

/** Out of sight: a button opens it. */
export function FilePicker({ input, label, accept, onPick }: FilePickerProps) {
  return (
    <input
      ref={input}
      type="file"
      hidden
      aria-label={label}
      accept={accept}
      onChange={({ target }) => {
        const [file] = target.files ?? []
        // Emptied, so that the same file can be picked again.
        target.value = ''
        if (file) onPick(file)
      }}
    />
  )
}
