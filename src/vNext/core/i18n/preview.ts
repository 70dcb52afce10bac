import type { Language } from './language'

// Two words that the Markdown renderer needs before any dictionary has loaded.
const PREVIEW_TEXTS = {
  zh: { preview: '预览', previewTitle: '网页预览' },
  en: { preview: 'Preview', previewTitle: 'Preview' },
} as const satisfies Record<Language, Record<string, string>>

let previewLanguage: Language = 'zh'

export function syncPreviewLanguage(lang: Language): void {
  previewLanguage = lang
}

export function previewText(key: keyof (typeof PREVIEW_TEXTS)['zh']): string {
  return PREVIEW_TEXTS[previewLanguage][key]
}
