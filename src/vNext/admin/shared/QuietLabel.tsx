/** A label whose brackets, a unit or "optional", are quieter than its name. For labels of `qc-admin-field`. */
export function QuietLabel({ text }: { readonly text: string }) {
  const bracket = text.search(/[（(][^（(]*[）)]$/)
  if (bracket <= 0) return text
  return (
    <>
      {text.slice(0, bracket)}
      <small>{text.slice(bracket)}</small>
    </>
  )
}
