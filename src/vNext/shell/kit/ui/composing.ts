interface KeyPress {
  readonly isComposing?: boolean
  readonly keyCode: number
  readonly nativeEvent?: { readonly isComposing: boolean }
}

/** Whether a key belongs to an input method that is still composing text: it is no command then. */
export function isComposing(event: KeyPress): boolean {
  // Safari reports the Enter that ends a composition after it ended; only the key code tells.
  return event.isComposing || event.nativeEvent?.isComposing || event.keyCode === 229
}
