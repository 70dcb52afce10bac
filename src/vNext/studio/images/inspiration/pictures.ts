const PICTURES: Readonly<Record<string, string>> = import.meta.glob('./pictures/*.jpg', {
  eager: true,
  query: '?url',
  import: 'default',
})

/** The address of a picture of the inspiration library, by its name. */
export const inspirationPicture = (name: string): string => PICTURES[`./pictures/${name}.jpg`] ?? ''
