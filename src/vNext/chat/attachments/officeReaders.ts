type Extract = (bytes: Uint8Array) => Promise<string>

/** Each reader is fetched when the first document of its kind is picked. */
export const OFFICE_READERS = {
  docx: async () => (await import('./readWord')).extractDocxText,
  sheet: async () => (await import('./readSheets')).extractSheetText,
  pptx: async () => (await import('./readSlides')).extractSlidesText,
} as const satisfies Readonly<Record<string, () => Promise<Extract>>>

export type OfficeKind = keyof typeof OFFICE_READERS

export interface OfficeOrder {
  readonly kind: OfficeKind
  readonly bytes: Uint8Array
}

/** What a worker answers. Errors lose their class on the way to the page. */
export type OfficeReply =
  | { readonly text: string }
  | {
      readonly refusal: {
        readonly message: string
        readonly values: Readonly<Record<string, string | number>>
      }
    }
  | { readonly failure: string }
