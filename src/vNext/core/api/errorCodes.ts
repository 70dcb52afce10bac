/**
 * The codes that the application acts on, and what it does. Of any other failure it shows the message alone:
 * the type leaves their codes out, so that a screen can only ask for those that stand here.
 */
export type ErrorCode =
  // An answer without a code of its own gets that of its status.
  | 'UNAUTHORIZED' // 401: opens the sign-in; there it means a wrong password
  | 'INSUFFICIENT_BALANCE' // 402: keeps what was written and offers to top up
  | 'FORBIDDEN' // 403: shows the refusal in place of the page, or leaves that part of it out
  | 'NOT_FOUND' // 404: takes off the page what is gone, and does without what the backend does not offer
  | 'CONFLICT' // 409: reads a balance again that an administrator was about to set
  | 'RATE_LIMITED' // 429: offers to try again
  | 'SERVER_ERROR' // from 500: offers to try again; above 500 the call may have been carried out

  // Any write
  | 'IDEMPOTENCY_IN_PROGRESS' // keeps the key, under which the answer can still be had

  // The account
  | 'SESSION_EXPIRED' // opens the sign-in
  | 'INVALID_INVITE' // marks the invite code
  | 'EMAIL_REQUIRED' // marks the address, and from then on asks for a code sent to it
  | 'EMAIL_CODE_REQUIRED' // the same at the field of the code
  | 'EMAIL_CODE_INVALID' // marks the code
  | 'EMAIL_EXISTS' // marks the address
  | 'INVALID_ACCOUNT' // marks the new address
  | 'CODE_COOLDOWN' // counts down to the next code
  | 'WRONG_PASSWORD' // marks the present password
  | 'PASSWORD_REQUIRED' // marks the present password
  | 'INVALID_PASSWORD' // marks the new password
  | 'ERASURE_ALREADY_REQUESTED' // reads the request to erase the account again
  | 'ERASURE_STATE_CONFLICT' // the same

  // Money and keys
  | 'INVALID_RECHARGE_CODE' // reads the balance again: the code may have been credited to it before
  | 'CHANNEL_ERROR' // makes a new order at the next attempt
  | 'RECHARGE_ORDER_NOT_PAYABLE' // reads the orders again
  | 'RECHARGE_ORDER_NO_PAY_URL' // the same
  | 'SECRET_NOT_RECOVERABLE' // offers to rotate the key

  // The chat
  | 'GROUP_NOT_FOUND' // goes back to the default group of models
  | 'CHAT_RETRY_ATTACHMENT_UNAVAILABLE' // gives the question back to the composer
  | 'CHAT_RETRY_CONFLICT' // the same
  | 'TRANSCRIBE_UNCONFIGURED' // takes the microphone away
  | 'PRESET_CONFLICT' // merges with what another device has saved

  // Role-play
  | 'PROMPT_BLOCKED' // shows the reason in the form
  | 'IMAGE_BLOCKED' // shows the reason why a script has no cover
  | 'ROLEPLAY_ATTEST_REQUIRED' // asks to confirm one's age first
  | 'ROLEPLAY_TTS_EMPTY' // says that the reply has no spoken lines
  | 'ROLEPLAY_TTS_UNCONFIGURED' // says that there are no voices yet

  // Pictures and videos
  | 'UPSTREAM_OUTCOME_UNKNOWN' // never sends the same order again: the next attempt is a new one
  | 'MEDIA_DELIVERY_MISMATCH' // the same
  | 'VIDEO_REF_NOT_FOUND' // takes the reference picture out of the form
  | 'VIDEO_TASK_NOT_FOUND' // takes the video off the list and waits for it no more

  // The console
  | 'PRICE_BELOW_COST' // asks whether it is meant, then sends the price with `allowBelowCost`
  | 'PRICE_BELOW_FLOOR' // the same
  | 'CHECKIN_CONFIG_CONFLICT' // offers to read the rules again, and keeps what was written
  | 'CHECKIN_REVISION_REQUIRED' // the same
  | 'ROLEPLAY_REQUEST_SETTLED' // takes the request off the desk
  | 'SAMPLE_MISSING_VIDEO' // asks for the video first

  // What the client itself says; no backend sends them.
  | 'NETWORK_ERROR' // no answer
  | 'STREAM_INTERRUPTED' // only a part of one
  | 'ABORTED' // nobody waits for it any more, or not that long
  | 'DEVICE_STORAGE_BLOCKED' // the browser keeps nothing for this site, so that no sign-in can last
  | 'UNKNOWN' // anything else
