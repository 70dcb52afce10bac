/** Whether a data URL is a picture of a kind that every screen can show. */
export const isPictureDataUrl = (url: string): boolean => /^data:image\/(jpeg|png|webp);base64,/.test(url)
