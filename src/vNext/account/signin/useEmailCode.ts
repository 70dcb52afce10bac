import { useState } from 'react'
import type { SendCodeInput } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { type ApiError, toApiError, writeFailure } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useRunGuard } from '../../shell/kit/data/useRunGuard'
import { secondsToMinutes } from '../../shell/kit/format'
import { useCountdown } from './useCountdown'

const DEFAULT_COOLDOWN_SECONDS = 60

interface EmailCodeOptions {
  readonly purpose: SendCodeInput['purpose']
  /** Text keys of what the user reads once a code is on its way, with and without its lifetime. */
  readonly sentTexts: { readonly plain: string; readonly withMinutes: string }
  /** Takes a refusal that belongs to another field; answers whether it did. */
  readonly onRefused?: (error: ApiError) => boolean
}

export interface EmailCode {
  readonly isSending: boolean
  readonly secondsLeft: number
  readonly hint: string | null
  readonly error: string | null
  /** Whoever types a code has one. */
  readonly clearError: () => void
  readonly send: (email: string) => Promise<void>
  readonly reset: () => void
}

/** Requests a six-digit code by e-mail and counts down to the next request. */
export function useEmailCode({ purpose, sentTexts, onRefused }: EmailCodeOptions): EmailCode {
  const api = useApi()
  const { t } = useI18n()
  const [secondsLeft, startCountdown] = useCountdown()
  const [isSending, setSending] = useState(false)
  const [hint, setHint] = useState<string | null>(null)
  const [error, setError] = useState<string | null>(null)
  const startRun = useRunGuard()

  const clear = () => {
    setHint(null)
    setError(null)
  }
  const send = async (email: string) => {
    if (isSending || secondsLeft > 0) return
    const isWanted = startRun()
    setSending(true)
    clear()
    try {
      const sent = await api.auth.sendCode({ email: email.trim().toLowerCase(), purpose })
      if (!isWanted()) return
      startCountdown(sent.cooldownSeconds ?? DEFAULT_COOLDOWN_SECONDS)
      const m = secondsToMinutes(sent.expiresInSeconds)
      setHint(m === null ? t(sentTexts.plain) : t(sentTexts.withMinutes, { m }))
    } catch (failure) {
      if (!isWanted()) return
      const refusal = writeFailure(toApiError(failure), false)
      if (!onRefused?.(refusal)) setError(refusal.message)
      if (refusal.code === 'CODE_COOLDOWN') startCountdown(DEFAULT_COOLDOWN_SECONDS)
    }
    setSending(false)
  }
  /** For another address: what a request for the old one still answers no longer counts. */
  const reset = () => {
    startRun()
    setSending(false)
    clear()
    startCountdown(0)
  }
  return { isSending, secondsLeft, hint, error, clearError: () => setError(null), send, reset }
}
