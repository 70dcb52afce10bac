export type ApiMode = 'live' | 'mock'

/** A constant of the build, so that a live build leaves out what only the demo shows. */
export const IS_DEMO = import.meta.env.QC_API_MODE !== 'live'

/** What a deployment decides when it builds the application; see the README for each setting. */
export const BUILD_SETTINGS = {
  apiMode: import.meta.env.QC_API_MODE,
  apiBaseUrl: import.meta.env.QC_API_BASE_URL,
  /** Further base addresses for the phone shell, separated by ",". */
  apiLines: import.meta.env.QC_API_LINES,
  /** Shows the download pages, the legal texts and the update manifest. */
  publicHost: import.meta.env.QC_PUBLIC_HOST,
  /** Serves this application to browsers. */
  appHost: import.meta.env.QC_APP_HOST,
  /** Second source of the phone shell's packages. */
  mirrorHost: import.meta.env.QC_MIRROR_HOST,
  /** Outside shop that sells recharge codes; empty hides it. */
  codeShopUrl: import.meta.env.QC_CODE_SHOP_URL,
  /** Where the desktop tool CC Switch, which takes developer keys, can be downloaded; empty hides the link. */
  ccSwitchUrl: import.meta.env.QC_CC_SWITCH_URL,
  /** The benchmark site BenchLM, to which the model leaderboard links; empty hides the link. */
  benchLmHost: import.meta.env.QC_BENCHLM_HOST,
  /** Join code of the operator's own test app for iPhones. */
  testFlightCode: import.meta.env.QC_TESTFLIGHT_CODE,
  /** Hex Ed25519 key that signs the phone shell's updates. */
  updatePublicKey: import.meta.env.QC_UPDATE_PUBLIC_KEY,
} as const
