/** Joins the class names that apply: `classes('qc-btn', isBusy && 'is-busy')`. */
export function classes(...names: (string | false | null | undefined)[]): string {
  return names.filter(Boolean).join(' ')
}
