export const SETTINGS_SAVE_DELAY_MS = 700

type Value = string | number
/** Answers whether the value was taken. */
type Store = () => Promise<boolean>

interface SaverOptions<Field extends string> {
  /** What holds now. */
  readonly stored: (field: Field) => Value
  readonly onSaved: () => void
}

export interface SettingsSaver<Field extends string> {
  /** Saves at once; a value that was already sent is not sent again. */
  save(field: Field, value: Value, store: Store, options?: { readonly quiet: boolean }): void
  /** Saves once the typing rests. */
  saveSoon(field: Field, value: Value, store: Store): void
  /** Takes back what was typed and not yet saved. */
  forget(field: Field): void
  /** Saves, without a word, all that is typed and not yet stored. */
  flush(): void
}

/** Stores the fields of a form one by one while it is filled in. */
export function createSettingsSaver<Field extends string>({
  stored,
  onSaved,
}: SaverOptions<Field>): SettingsSaver<Field> {
  const sent = new Map<Field, Value>()
  const typed = new Map<Field, { readonly value: Value; readonly store: Store }>()
  const timers = new Map<Field, ReturnType<typeof setTimeout>>()

  async function send(field: Field, value: Value, store: Store, isQuiet: boolean) {
    if (value === (sent.get(field) ?? stored(field))) return
    sent.set(field, value)
    if (await store()) {
      if (!isQuiet) onSaved()
    } else if (sent.get(field) === value) {
      // The next attempt with the same value goes out again.
      sent.delete(field)
    }
  }

  function forget(field: Field) {
    clearTimeout(timers.get(field))
    typed.delete(field)
  }

  return {
    save: (field, value, store, options) => void send(field, value, store, options?.quiet ?? false),
    saveSoon(field, value, store) {
      forget(field)
      typed.set(field, { value, store })
      timers.set(
        field,
        setTimeout(() => void send(field, value, store, false), SETTINGS_SAVE_DELAY_MS),
      )
    },
    forget,
    flush() {
      for (const timer of timers.values()) clearTimeout(timer)
      for (const [field, { value, store }] of typed) void send(field, value, store, true)
      typed.clear()
    },
  }
}
