/** One or two signs that stand for a name: its first character, or its first two letters. */
export function avatarInitials(text: string): string {
  const name = text.trim()
  const [first = '?'] = name
  if (first > '\u007f') return first
  return name.match(/[a-z]/gi)?.slice(0, 2).join('') ?? (name.slice(0, 2) || first)
}
