/** Puts the names in the places that a card's texts keep for them: {{char}} and {{user}}. */
export function fillRoleplayNames(
  text: string | null | undefined,
  charName: string,
  userName: string,
): string {
  return (text ?? '').replace(/\{\{\s*(char|user)\s*\}\}/gi, (_, role: string) =>
    role.toLowerCase() === 'char' ? charName : userName,
  )
}
