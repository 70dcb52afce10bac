import { isBusy, isBusyKey, ONBOARDING_GUIDE_BUSY_KEY, onBusyChange } from '../../../core/flags/busy'
import { tabStorage } from '../../../core/storage/safe'
import { onAppResume } from '../device/appLifecycle'
import { fetchUpdateManifest, isForcedUpdate, pickAvailableUpdate, type UpdateEntry } from './check'
import { useUpdateStore } from './updateStore'

/** The version that the user put off in this tab. */
export const UPDATE_SKIPPED_KEY = 'qc.update.skipped'

export interface UpdatePrompt {
  /** Stays while the prompt closes, so that it does not empty before the user's eyes. */
  readonly entry: UpdateEntry | null
  readonly open: boolean
}

export interface UpdatePrompter {
  read(): UpdatePrompt
  subscribe(listener: () => void): () => void
  /** Checks now and at every return to the app, until the returned function is called. */
  start(): () => void
  skip(): void
}

type FindUpdate = () => Promise<UpdateEntry | null>

const findUpdate: FindUpdate = async () => pickAvailableUpdate(await fetchUpdateManifest())

/** Offers a found update as soon as nothing else lies over the page. */
export function createUpdatePrompter(find: FindUpdate = findUpdate): UpdatePrompter {
  const listeners = new Set<() => void>()
  let prompt: UpdatePrompt = { entry: null, open: false }
  let held: UpdateEntry | null = null
  let isChecking = false
  let isRunning = false

  function show(next: UpdatePrompt): void {
    prompt = next
    for (const listener of [...listeners]) listener()
  }

  async function check(): Promise<void> {
    if (isChecking) return
    isChecking = true
    try {
      const entry = await find()
      if (!isRunning || !entry || isSkipped(entry)) return
      // The prompt itself lies over the page: the update it shows needs no second turn.
      if (prompt.open && prompt.entry?.name === entry.name) return
      if (isItsTurn(entry)) show({ entry, open: true })
      else held = entry
    } catch {
      // The log has the reason; the next return to the app checks again.
    } finally {
      isChecking = false
    }
  }

  function onBusy(): void {
    if (prompt.open && isBusyKey(ONBOARDING_GUIDE_BUSY_KEY) && !useUpdateStore.getState().installing) {
      held = prompt.entry
      show({ ...prompt, open: false })
    } else if (held && isItsTurn(held)) {
      const entry = held
      held = null
      if (!isSkipped(entry)) show({ entry, open: true })
    }
  }

  return {
    read: () => prompt,
    subscribe: listener => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    start: () => {
      isRunning = true
      const stops = [onBusyChange(onBusy), onAppResume(() => void check())]
      void check()
      return () => {
        isRunning = false
        for (const stop of stops) stop()
      }
    },
    skip: () => {
      if (prompt.entry) tabStorage.set(UPDATE_SKIPPED_KEY, prompt.entry.name)
      show({ ...prompt, open: false })
    },
  }
}

/**
 * Nothing else lies over the page. Whoever has begun the download in the about sheet goes on using the app: until it
 * has ended the prompt could not be closed.
 */
const isItsTurn = (entry: UpdateEntry): boolean =>
  !isBusy() && (isForcedUpdate(entry) || !useUpdateStore.getState().installing)

const isSkipped = (entry: UpdateEntry): boolean =>
  !isForcedUpdate(entry) && tabStorage.get(UPDATE_SKIPPED_KEY) === entry.name
