import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useSession } from '../../../core/contexts'
import { type ApiError, isOffline, toApiError, writeFailure } from '../../../core/errors'
import { useToast } from '../ui/toast'
import { createActionKeys, type KeyLife } from './actionKeys'
import { isInDoubt, readAgainInDoubt } from './doubt'
import { useLatest } from './useLatest'

export interface ActionOptions<Input, Result> {
  /**
   * The call itself, and what must follow it whatever the user does meanwhile. `key` is its idempotency key;
   * leave it out of calls that take none.
   */
  readonly send: (input: Input, key: string) => Promise<Result>
  /** For the screen: runs only while it is open, in the same scope, and the same user is signed in. */
  readonly onDone?: (result: Result, input: Input) => void
  /** The name in the idempotency key, and how long the key lives. */
  readonly key?: { readonly name: string; readonly life: KeyLife }
  /** What the action is done to, where several targets share the hook: a row's id. */
  readonly targetOf?: (input: Input) => string
  /** Which failures show in `error` instead of a toast: all, none, or those that this says yes to. */
  readonly inline?: boolean | ((error: ApiError) => boolean)
  /** Answers true when it has dealt with the failure: neither toast nor `error` then tell of it. */
  readonly onFail?: (error: ApiError, input: Input) => boolean | undefined
  /** Pressed again, it asks for the same: true where a key is given, and never of a switch, which would switch back. */
  readonly isRepeatable?: boolean
  /** A change starts afresh, key and error included: whether the dialog is open, the record it edits. */
  readonly scope?: unknown
}

export interface Action<Input> {
  /** Does nothing while the action runs. */
  readonly run: (input: Input) => void
  readonly busy: boolean
  /** The target that is being worked on. */
  readonly busyTarget: string | null
  /** A failure to show beside the form. */
  readonly error: ApiError | null
  readonly clearError: () => void
}

const ONLY_TARGET = ''

const isPress = (input: unknown) => typeof input === 'object' && input !== null && 'nativeEvent' in input

/** Something that is done once, however often it is pressed, and that says how it went. */
export function useAction<Input = void, Result = unknown>(
  options: ActionOptions<Input, Result>,
): Action<Input> {
  const toast = useToast()
  const { store } = useSession()
  const latest = useLatest(options)
  const { name = '', life = 'unchanged' } = options.key ?? {}
  const keys = useMemo(() => createActionKeys(name, life), [name, life])
  const [busyTarget, setBusyTarget] = useState<string | null>(null)
  const [error, setError] = useState<ApiError | null>(null)
  const isRunning = useRef(false)
  const isOpen = useRef(false)
  const { scope } = options

  useLayoutEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of scope starts afresh.
  useEffect(() => {
    return () => {
      keys.forget()
      setError(null)
    }
  }, [keys, scope])

  const perform = useCallback(
    async (input: Input) => {
      if (isRunning.current) return
      const { send, targetOf, scope } = latest.current
      const target = targetOf?.(input) ?? ONLY_TARGET
      const userId = store.getUser()?.id
      const isSameUser = () => store.getUser()?.id === userId
      const isHere = () => isOpen.current && latest.current.scope === scope
      const wasOffline = isOffline()
      isRunning.current = true
      setBusyTarget(target)
      setError(null)
      try {
        const result = await send(input, keys.keyFor(target, input))
        keys.succeeded(target)
        if (isSameUser() && isHere()) latest.current.onDone?.(result, input)
      } catch (failure) {
        const thrown = toApiError(failure)
        keys.failed(target, thrown)
        if (!isSameUser()) return
        const { key, isRepeatable = key !== undefined } = latest.current
        const error = isInDoubt(thrown) ? writeFailure(thrown, isRepeatable, wasOffline) : thrown
        if (isInDoubt(thrown)) readAgainInDoubt()
        if (isHere() && latest.current.onFail?.(error, input) === true) return
        const { inline = false } = latest.current
        const isInline = typeof inline === 'function' ? inline(error) : inline
        if (isInline && isHere()) setError(error)
        else toast(error.message)
      } finally {
        isRunning.current = false
        setBusyTarget(null)
      }
    },
    [latest, store, keys, toast],
  )

  const run = useCallback(
    // Given to a button as it is, it gets the press, which is no input.
    (input: Input) => void perform(isPress(input) ? (undefined as Input) : input),
    [perform],
  )
  const clearError = useCallback(() => setError(null), [])
  return { run, busy: busyTarget !== null, busyTarget, error, clearError }
}
