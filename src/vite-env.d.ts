/// <reference types="vite/client" />

interface ImportMetaEnv {
  readonly QC_API_MODE: 'live' | 'mock'
  readonly QC_API_BASE_URL: string
  readonly QC_API_LINES: string
  readonly QC_PUBLIC_HOST: string
  readonly QC_APP_HOST: string
  readonly QC_MIRROR_HOST: string
  readonly QC_CODE_SHOP_URL: string
  readonly QC_CC_SWITCH_URL: string
  readonly QC_BENCHLM_HOST: string
  readonly QC_TESTFLIGHT_CODE: string
  readonly QC_UPDATE_PUBLIC_KEY: string
}
