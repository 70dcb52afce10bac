/** A drawn picture of any shape that needs no server. */
export const pictureUrl = (width = 4, height = 3): string =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><rect width="100%" height="100%" fill="#3f6f8f"/></svg>`,
  )}`
